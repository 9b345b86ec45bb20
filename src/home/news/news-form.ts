import { entryForm } from '../../shell/kit/entry-form';
import { meantField, needed, textField } from '../../shell/kit/form-fields';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { accountNews, loadNews, newsKeeper } from './news-keeper';
import { showAllNews } from './news-list';

/** A new card. Nothing is read from the links: the user writes what the card says. */
export const newsForm = entryForm(
  {
    fields: {
      newsAddTitleIn: textField('newsAddTitle', needed('newsAddFailed')),
      newsAddSummaryIn: textField('newsAddSummary', { wide: true }),
      newsAddUrlIn: linkField('newsAddUrl', { placeholder: 'newsAddUrlPh' }),
      newsAddImageIn: linkField('newsAddImage'),
      newsAddDeadlineIn: {
        ...meantField('newsAddDeadline', 'moment', deadlineIn, { wrong: 'newsAddFailed', wants: 'attRecBadDate' }),
        wide: true,
      },
    },
    button: 'newsAddSave',
    ids: { form: 'newsAddForm', button: 'newsAddSave' },
    save: ({ newsAddTitleIn, newsAddSummaryIn, newsAddUrlIn, newsAddImageIn, newsAddDeadlineIn }) =>
      newsKeeper().add({
        title: newsAddTitleIn,
        summary: newsAddSummaryIn,
        url: newsAddUrlIn,
        imageUrl: newsAddImageIn,
        deadlineAt: newsAddDeadlineIn,
      }),
    onSaved: () => showAllNews(true),
  },
  {
    texts: { saved: 'newsAddSaved', failed: 'newsAddFailed' },
    source: accountNews,
    reload: loadNews,
    redraw: redrawScreen,
  },
);

function linkField(label: TextKey, looks: { placeholder?: TextKey } = {}) {
  const read = (typed: string) => (typed ? (/^https?:\/\/\S+$/i.test(typed) ? typed : undefined) : null);
  return {
    ...meantField(label, 'link', read, { wrong: 'newsAddFailed', wants: 'siteCopyNeedUrl', ...looks }),
    wide: true,
  };
}

/** The deadline as it is typed on the phone's own clock. */
function deadlineIn(typed: string): string | null | undefined {
  if (!typed) return null;
  const at = new Date(typed);
  return Number.isNaN(at.getTime()) ? undefined : at.toISOString();
}
