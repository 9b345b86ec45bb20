import { t } from '../shell/kit/language';
import { FAILURE_MS, failToast } from '../shell/kit/toast';
import { toastDoor } from '../shell/toast-door';
import { closedElsewhere, tooLarge } from '../store/sync/round-news';
import { cut, textOf } from '../util/text';

/** Enough to know a record again. */
const NAME_LENGTH = 40;

/* What the user should hear of a sync round, whoever started it. */

closedElsewhere.add(({ title, trashed }) => {
  const screen = trashed ? 'trash' : 'archive';
  const text = t(trashed ? 'chatTrashedElsewhere' : 'chatArchivedElsewhere', { title: title || t('newChat') });
  toastDoor(text, t(screen), screen, {}, FAILURE_MS);
});

tooLarge.add((changes) => {
  const names = changes.map(({ data }) => cut(textOf(data?.title) || textOf(data?.text), NAME_LENGTH));
  failToast(t('syncTooLarge', { name: names.join(' · ') }));
});
