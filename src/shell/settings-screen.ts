import { html } from 'lit-html';
import { state } from '../store/live-state';
import { icon } from './kit/icon';
import { t } from './kit/language';
import { listRow } from './kit/rows';
import { toggleRow } from './kit/setting-row';
import { displayName, roleLabel } from './role-label';
import { openRoom, rooms } from './rooms';
import { screens } from './screens';

/** The assistant's house: who is signed in, the rooms and the settings that stand right here. */
screens.settings.content = () => html`
  <div class="card">
    ${listRow({
      title: displayName(),
      details: [roleLabel(state.role), state.userEmail].filter(Boolean).join(' · '),
      icon: 'account',
      end: icon('forward', 'flip'),
      onTap: () => openRoom('account'),
    })}
  </div>
  <h2>${t('houseRooms')}</h2>
  <div class="grid">${Object.entries(rooms).map(([id, { title, sub, icon: name }]) =>
    sub && name
      ? html`<button @click=${() => openRoom(id)}>${icon(name)}<b>${t(title)}</b><span class="meta">${t(sub)}</span></button>`
      : '',
  )}</div>
  <h2>${t('composerSection')}</h2>
  <div class="card">
    ${toggleRow(
      'enterSends',
      'enterSendsSub',
      () => state.settings.enterSends !== false,
      (on) => {
        // With the mark, the next start leaves the choice as it is.
        Object.assign(state.settings, { enterSends: on, enterSendsMigrated18: true });
      },
    )}
  </div>`;
