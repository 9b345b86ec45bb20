import type { SiteCopyRequest } from '../../platform/endpoints/daily-life';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { patternField, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { dashed } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';

/** Websites that the user would like to have a copy of. Each request goes to the approvals desk. */
export const siteCopies = recordCard({
  title: 'siteCopyTitle',
  sub: 'siteCopySub',
  id: 'siteCopiesList',
  source: remoteSource(() => window.BexaroPlatform?.fetchSiteCopies(), redrawScreen),
  list: ({ copies }) => copies,
  row: ({ title, url }: SiteCopyRequest) => ({
    title: title || url,
    details: dashed(url, t('siteCopyRequested')),
  }),
  form: {
    fields: {
      url: patternField('siteCopyUrlPh', /^https?:\/\/\S+$/, { type: 'link', wrong: 'siteCopyNeedUrl' }),
      title: textField('importTitlePh'),
    },
    hint: 'siteCopyNote',
    button: 'siteCopySaveBtn',
    opener: 'siteCopyOpen',
    save: (request) => window.BexaroPlatform?.saveSiteCopy(request),
  },
  texts: {
    empty: 'siteCopyEmpty',
    saved: 'siteCopySaved',
    failed: 'siteCopySaveFailed',
    loadFailed: 'siteCopyLoadFailed',
  },
});
