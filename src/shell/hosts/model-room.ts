import { html, nothing } from 'lit-html';
import { accountMark, onAccountChange } from '../../store/account';
import { canDo, shownRole } from '../../store/roles';
import { showBlockedCard } from '../kit/dialogs';
import { hostModule } from '../kit/host-module';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { currentRoom, rooms } from '../rooms';
import { currentScreen, redrawScreen, showScreen } from '../screens';

const settings = hostModule({
  module: () => window.BexaroModel?.renderModelSettings && window.BexaroModel,
  draw: (model, place) => model.renderModelSettings?.(place),
  missing: 'engineWaiting',
});

/** What an administrator reads about the platform's own model; looked up at each drawing, in the language of then. */
let platformLine: (() => string) | undefined;
onAccountChange(() => {
  platformLine = undefined;
});

/** The model on the device: what there is to know about it, and the settings that the model component draws. */
rooms.model.content = () => html`
  <p class="note">${t('modelExplainer')}</p>
  <p class="note">${t('modelEnginesServer')}</p>
  ${settings.content()}
  ${platformLine ? html`<p id="platformModelLine" class="meta">${platformLine()}</p>` : nothing}`;

rooms.model.onOpen = () => {
  settings.onOpen();
  void readPlatformModel();
};

async function readPlatformModel(): Promise<void> {
  const platform = window.BexaroPlatform;
  if (!canDo('openAdminPanel', shownRole()) || !platform) {
    platformLine = undefined;
    return;
  }
  const sameAccount = accountMark();
  const reply = await platform.me().catch(() => null);
  if (!sameAccount()) return;
  const ai = reply?.ai;
  platformLine = ai && (() => describe(ai));
  if (currentScreen === 'room' && currentRoom === 'model') redrawScreen();
}

type PlatformModel = NonNullable<NonNullable<Awaited<ReturnType<NonNullable<Window['BexaroPlatform']>['me']>>>['ai']>;

function describe({ configured, model, provider, missingKeys = {} }: PlatformModel): string {
  if (configured) return t('modelPlatformConfigured', { model: model || provider || '' });
  const groups = [missingKeys.gemini, missingKeys.provider].filter((keys) => keys?.length);
  const keys = groups.map((group) => group?.join(' + ')).join(' أو ');
  return [t('modelPlatformNotConfigured'), keys && t('modelKeyMissing', { keys })].filter(Boolean).join(' ');
}

/** A control of the model component that can't work yet says why, and leads to what does. */
export function explainModelSetting(event: Event): void {
  const control = (event.target as Element).closest<HTMLElement>('.bexaro-model-settings__btn[aria-disabled="true"]');
  if (!control) return;
  showBlockedCard({
    why: control.dataset.blockedWhy || t('blockedModelDlWhen'),
    when: control.dataset.blockedWhen || t('blockedUnbuiltWhen'),
    alternatives: [
      {
        label: t('blockedModelAlt'),
        run() {
          showScreen('home');
          byId('composerInput').focus();
        },
      },
    ],
  });
}
