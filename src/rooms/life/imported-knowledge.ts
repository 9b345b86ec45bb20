import type { ImportCard } from '../../platform/endpoints/daily-life';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { longField, textField } from '../../shell/kit/form-fields';
import { fileField } from '../../shell/kit/held-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import type { RowButton } from '../../shell/kit/record-list';
import { dashed } from '../../shell/kit/row-texts';
import { wholeText } from '../../shell/kit/whole-text';
import { redrawScreen } from '../../shell/screens';
import { oneOf, shortened, textOf } from '../../util/text';

const STATUSES = { pending: 'importPending', approved: 'importApproved', rejected: 'importRejected' } as const;
const TITLE_LENGTH = 80;
const statusNames = Object.keys(STATUSES) as ImportCard['status'][];

const file = fileField({ label: 'importFileBtn', failed: 'importSaveFailed' });

/** What other tools know about the user. The assistant learns of it only when the user has approved it. */
export const importedKnowledge = recordCard({
  title: 'importTitle',
  sub: 'importSub',
  id: 'importsList',
  source: remoteSource(() => window.BexaroPlatform?.fetchImports(), redrawScreen),
  list: ({ imports }) => imports,
  isDone: ({ status }) => status === 'approved' || status === 'rejected',
  row: ({ id, title, source, content, status }: ImportCard) => ({
    title: title || source || firstLine(content) || t('importTitle'),
    details: dashed(source, t(STATUSES[oneOf(status, statusNames, 'pending')])),
    ...wholeText(title || source || t('importTitle'), content),
    ...(status === 'pending' && {
      buttons: [decision(id, 'approve', 'importApproved'), decision(id, 'reject', 'importRejected')],
    }),
  }),
  form: {
    fields: {
      source: textField('importSourcePh'),
      title: textField('importTitlePh'),
      content: longField('importContentPh'),
      file,
    },
    check: ({ content, file }) => (content || file ? undefined : { refused: 'content', wrong: 'importNeedContent' }),
    hint: 'importGuarantee',
    button: 'importSaveBtn',
    opener: 'importOpen',
    save: ({ file: fileId, title, ...card }) =>
      window.BexaroPlatform?.saveImport({
        ...card,
        // Nothing else says afterwards which file it was.
        title: title || (card.content ? '' : (file.fileName() ?? '')),
        ...(fileId && { fileId }),
      }),
  },
  texts: { empty: 'importEmpty', saved: 'importSaved', failed: 'importSaveFailed', loadFailed: 'importLoadFailed' },
});

function firstLine(text: unknown): string {
  return shortened(textOf(text).trim().split('\n', 1)[0] ?? '', TITLE_LENGTH);
}

function decision(id: number, action: 'approve' | 'reject', label: RowButton['label']): RowButton {
  return { label, send: () => window.BexaroPlatform?.setImportStatus(id, action), returns: 'import' };
}
