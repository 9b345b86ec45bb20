/*
 * Draws the settings screen from the state as it stands at each drawing, and carries out what its
 * switches and buttons ask for. The number of platform requests and the running update check are
 * kept outside the template, so that they last from one drawing to the next. Opening the screen
 * starts a count of those requests, which redraws the screen when the answer comes. Work that
 * waits takes an `accountMark` first and drops its result if the account has changed meanwhile.
 */
import { html, nothing } from 'lit-html';
import { APP_VERSION } from '../store';
import { accountMark, onAccountChange } from '../store/account';
import { pendingPapers } from '../store/approval-papers';
import { state } from '../store/live-state';
import { canDo, isGuest } from '../store/roles';
import { chooseTextDialect, TEXT_DIALECTS, textDialect } from './account-fields/dialect';
import { busy, busyButton } from './kit/busy';
import { type IconName, icon } from './kit/icon';
import { t } from './kit/language';
import { mixedText } from './kit/mixed-text';
import { facts } from './kit/row-texts';
import { countBadge } from './kit/rows';
import { choiceRow, toggleRow } from './kit/setting-row';
import { displayName, roleLabel } from './role-label';
import { openRoom, rooms } from './rooms';
import { currentScreen, redrawScreen, screens, showScreen } from './screens';
import { checkAppUpdate } from './updates/app-update';
import { mayChangeProtection, wipeProtectionEnabled } from './wipe-gate/wipe-gate';

/** The assistant's house: who is signed in, the rooms and the settings that stand right here. */
screens.settings.content = () => html`
  ${accountCard()}
  <h2>${t('houseRooms')}</h2>
  <p class="meta">${t('houseIntro')}</p>
  <div id="roomsGrid" class="grid">${Object.entries(rooms).map(([id, { title, sub, icon: name }]) =>
    sub && name
      ? html`<button class="room" @click=${() => openRoom(id)}>
          ${roomIcon(id, name)}<b class="r-t">${t(title)}</b><span class="meta r-s">${t(sub)}</span>
        </button>`
      : nothing,
  )}</div>
  <h2>${t('composerSection')}</h2>
  <div id="composerSettings" class="card">
    ${toggleRow(
      'enterSends',
      'enterSendsSub',
      () => state.settings.enterSends !== false,
      (on) => {
        // With the mark, the next start leaves the choice as it is.
        Object.assign(state.settings, { enterSends: on, enterSendsMigrated18: true });
      },
    )}
  </div>
  <h2>${t('wipeProtection')}</h2>
  <div id="wipeProtectionSettings" class="card">
    ${toggleRow('wipeProtection', 'wipeProtectionSub', wipeProtectionEnabled, protectFromWipe)}
  </div>
  <h2>${t('bexaroDialect')}</h2>
  <div id="dialectSettings" class="card">
    ${choiceRow('bexaroDialect', 'bexaroDialectSub', {
      id: 'textDialectSelect',
      value: textDialect() ?? 'jordanian',
      options: TEXT_DIALECTS.map(({ id, key }) => ({ value: id, label: t(key) })),
      choose: chooseTextDialect,
    })}
  </div>
  <button id="avatarSettingsBtn" class="btn wide" @click=${() => window.BexaroAvatarUI?.openAvatarSettings()}>
    ${icon('settings')}${t('avatarSettings')}
  </button>
  <button id="adminEntry" class="btn main wide" ?hidden=${!canDo('openAdminPanel')} @click=${() => showScreen('admin')}>
    ${t('adminDash')}
  </button>
  <button id="approvalsEntry" class="card entry" @click=${() => showScreen('approvals')}>
    <span class="grow"><b class="ae-t">${t('approvals')}</b><span class="meta ae-s">${t('apprSettingsSub')}</span></span>
    ${countBadge(pendingPapers().length + platformPending)}
  </button>
  <button id="automationsEntry" class="btn wide" @click=${() => openRoom('automations')}>${t('automations')}</button>
  ${busyButton(checkingUpdate, {
    id: 'updateCheckEntry',
    label: t('updateCheck'),
    busyLabel: t('intChecking'),
    look: 'plain',
    onTap: () => checkingUpdate.run(() => checkAppUpdate({ manual: true })),
  })}
  <p class="meta version-note">${mixedText(`بكسارو فورلا · ${APP_VERSION}`)}</p>`;

/**
 * May stand below the template that reads it, because that runs only at a drawing, when the whole
 * module has been evaluated. Made inside the template, it would be forgotten at each drawing.
 */
const checkingUpdate = busy(redrawScreen);

function accountCard() {
  const name = displayName();
  // Spreading splits the name by code points, so an emoji at its start stays whole where `name[0]`
  // would cut it in half. An empty name gives undefined, which lit draws as nothing.
  return html`<button id="accountCard" class="card entry" @click=${() => openRoom('account')}>
    <span class="initial ac-av" aria-hidden="true">${[...name][0]}</span>
    <span class="grow">
      <b class="ac-name">${mixedText(name)}</b><span class="meta ac-sub">${facts(roleLabel(), state.userEmail.trim())}</span>
    </span>
    ${icon('forward', 'flip')}
  </button>`;
}

function roomIcon(id: string, name: IconName) {
  // Only the support room has a number of its own; the others, and support before its object is
  // there, pass 0 to the badge.
  const waiting = id === 'support' ? (window.BexaroSupport?.unreadCount() ?? 0) : 0;
  return html`<span class="r-ic">${icon(name)}${countBadge(waiting)}</span>`;
}

/**
 * Answers whether the choice was taken. Switching on needs no leave, while switching off waits for
 * `mayChangeProtection`.
 */
async function protectFromWipe(on: boolean): Promise<boolean> {
  // Has to be taken before the wait below. Otherwise a choice made under one account could be
  // written into the settings of the next.
  const sameAccount = accountMark();
  const allowed = on || (await mayChangeProtection());
  if (!allowed || !sameAccount()) return false;
  // With the mark, the account's own value no longer takes the choice back.
  Object.assign(state.settings, { wipeProtection: on, wipeProtectionTouched: true });
  // The device keeps the choice whatever the account says.
  if (!isGuest()) window.BexaroPlatform?.saveWipeProtection(on).catch(() => {});
  // Does not wait for the platform to save, as the choice already stands in the state.
  return true;
}

/** Requests on the platform that wait for the user; none are counted before it has answered. */
let platformPending = 0;
// The number belongs to the account for which it was asked, and would otherwise be added to the
// next one's badge.
onAccountChange(() => {
  platformPending = 0;
});

// Returns nothing to wait for: the screen shows the local papers at once, and the platform's
// requests join them later.
screens.settings.onOpen = () => void countPlatformApprovals();

/**
 * Starts from 0, and stays there for guests, without a platform and after a failed request.
 */
async function countPlatformApprovals(): Promise<void> {
  platformPending = 0;
  if (isGuest()) return;
  const sameAccount = accountMark();
  const reply = await window.BexaroPlatform?.fetchPlatformApprovals().catch(() => undefined);
  if (!reply || !sameAccount()) return;
  // The platform's own count goes before the length of its list, even when it is 0, since `??`
  // passes over null and undefined alone. Without a count, a list of three gives 3.
  platformPending = reply.counts?.pending ?? reply.pending?.length ?? 0;
  // The answer may come when the user is already on another screen, which does not show this
  // number.
  if (currentScreen === 'settings') redrawScreen();
}
