import { t } from '../shell/kit/language';
import { failToast } from '../shell/kit/toast';
import { showScreen } from '../shell/screens';
import { closedElsewhere, tooLarge } from '../store/sync/round-news';
import { cut, textOf } from '../util/text';

/** Enough to know a record again. */
const NAME_LENGTH = 40;

/* What the user should hear of a sync round, whoever started it. */

closedElsewhere.add(({ title, trashed }) => {
  const screen = trashed ? 'trash' : 'archive';
  const text = t(trashed ? 'chatTrashedElsewhere' : 'chatArchivedElsewhere', { title: title || t('newChat') });
  failToast(text, () => showScreen(screen), t(screen));
});

tooLarge.add((changes) => {
  const names = changes.map(({ data }) => cut(textOf(data?.title) || textOf(data?.text), NAME_LENGTH));
  failToast(t('syncTooLarge', { name: names.join(' · ') }));
});
