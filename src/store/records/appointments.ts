/*
 * Mends a stored appointment in place, filling a missing id or creation date; built with
 * `defineBareRecord`, it has no row for `serverId`.
 */
import { uid } from '../../util/id';
import { textOf } from '../../util/text';
import { todayNum } from '../../util/time';
import { defineBareRecord, type RecordOf } from './define';
import { filledOr, flag } from './fields';

/** An appointment never leaves the device. */
export const appointment = defineBareRecord({
  id: filledOr(uid),
  title: textOf,
  date: textOf,
  note: textOf,
  done: flag,
  createdAt: filledOr(todayNum),
});
export type Appointment = RecordOf<typeof appointment>;
