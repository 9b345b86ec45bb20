/*
 * Shows the user's assets with their expiry dates, a form to add one, a button to ask about them,
 * and the oil changes. The register fetches the reply and decides what is shown, and both the list
 * and the form work on its source, so a deletion or a saved entry concerns the same data that is
 * drawn. The oil changes load on their own but are drawn inside the register's content.
 */
import { html, nothing } from 'lit-html';
import { askButton } from '../../chat/ask';
import type { UserAsset, UserAssetsReply } from '../../platform/endpoints/assets';
import { soundReply } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { choiceField, dateField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordList } from '../../shell/kit/record-list';
import { remoteView } from '../../shell/kit/remote-view';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { oneOf } from '../../util/text';
import { displayDate } from '../../util/time';
import { assetExpiryText, expiryAlerts } from './asset-expiry';
import { oilChanges } from './oil-changes';

/**
 * The keys are the values sent to and received from the platform; the texts are only for display.
 * A new type needs its entry here to be offered in the form and named in the list.
 */
const TYPES = {
  license: 'assetsTypeLicense',
  driving_license: 'assetsTypeDrivingLicense',
  passport: 'assetsTypePassport',
  asset: 'assetsTypeAsset',
  other: 'assetsTypeOther',
} as const;
const typeNames = Object.keys(TYPES) as UserAsset['type'][];

/**
 * Must be made before list and form, which take register.source right away. The other direction
 * works because content runs only when drawn, after both exist. Its return type is written out so
 * that the types don't depend on each other in a circle.
 */
const register = remoteView<UserAssetsReply>({
  read: () => soundReply(window.BexaroPlatform?.fetchUserAssets(), 'assets'),
  content: (): unknown => [
    list.view(),
    askButton(t('assetsAskBtn'), t('assetsAskChat')),
    form.view(),
    oilChanges.view(),
  ],
  guestNote: 'assetsGuest',
  nearSignIn: true,
  failed: 'assetsLoadFailed',
  loading: 'accountLoading',
  redraw: redrawScreen,
});

/** What the user holds that expires, and the car's oil changes. */
export const userAssets = {
  // Both requests start together, and the promise is fulfilled once both are through.
  load: () => Promise.all([register.load(), oilChanges.load()]),
  view: () =>
    cardSection(
      { title: 'assetsTitle', sub: 'assetsSub' },
      html`<div id="userAssets" class="stack">${register.view()}</div>`,
    ),
};

/**
 * The alerts stand at the head of this list and come from the same reply as the rows, so the two
 * agree.
 */
const list = recordList({
  id: 'assetsList',
  source: register.source,
  list: ({ assets }) => assets,
  head: alertNote,
  // A type that isn't among the known ones is named as 'other'. The start date is optional and
  // adds its part only when there is one.
  row: (asset: UserAsset) => ({
    title: asset.name,
    details: facts(
      t(TYPES[oneOf(asset.type, typeNames, 'other')]),
      asset.startDate && t('uaFromDate', { date: displayDate(asset.startDate) }),
      assetExpiryText(asset),
    ),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteUserAsset(id),
  texts: { empty: 'assetsEmpty', failed: 'assetsSaveFailed', removed: 'assetsDeleted', loadFailed: null },
});

/**
 * Only the name is required. Both dates share one complaint for a date that can't be read.
 */
const form = entryForm(
  {
    fields: {
      name: textField('assetsNamePh', { required: true, maxLength: 120, wrong: 'assetsNeedName' }),
      type: choiceField('assetsTypeLabel', TYPES),
      expiryDate: dateField('assetsExpiryPh', { wrong: 'assetsBadDate' }),
      startDate: dateField('uaStartPh', { wrong: 'assetsBadDate' }),
    },
    button: 'assetsSaveBtn',
    opener: 'assetsOpen',
    // An empty date is left out of the request altogether instead of being sent as an empty value:
    // with only a name and a type, the object has just those two fields.
    save: ({ name, type, expiryDate, startDate }) =>
      window.BexaroPlatform?.saveUserAsset({
        name,
        type,
        ...(expiryDate && { expiryDate }),
        ...(startDate && { startDate }),
      }),
  },
  { texts: { saved: 'assetsSaved', failed: 'assetsSaveFailed' }, source: register.source, redraw: redrawScreen },
);

/**
 * Without alerts the whole box is left out, so no title stands above an empty warning.
 */
function alertNote(reply: UserAssetsReply) {
  const lines = expiryAlerts(reply);
  if (lines.length === 0) return nothing;
  return html`<div class="note warn" id="assetsAlerts"><b>${t('assetsAlertsTitle')}</b>${lines}</div>`;
}
