/*
 * Mends a news card in place, but builds its list of comments anew, each with `text` and `at`
 * alone. Missing optional texts become null.
 */
import { uid } from '../../util/id';
import { textOf } from '../../util/text';
import { nowIso } from '../../util/time';
import { defineBareRecord, definePart } from './define';
import { filledOr, flag, listOf, optionalText } from './fields';

/** A card that the user wrote about something that happened, or will. */
export const newsCard = defineBareRecord({
  id: filledOr(uid),
  title: textOf,
  summary: textOf,
  url: optionalText(),
  imageUrl: optionalText(),
  createdAt: filledOr(nowIso),
  deadlineAt: optionalText(),
  liked: flag,
  comments: listOf(definePart({ text: textOf, at: textOf })),
  convertedToTask: flag,
  convertedAt: optionalText(),
});
/**
 * Taken straight from the normalizer, without the `Owned` fields that `RecordOf` adds.
 */
export type NewsCard = ReturnType<typeof newsCard>;
