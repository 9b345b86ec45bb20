/*
 * Turns entries of the sign map into what people read: display records, a summary of counts and
 * the drawn list. `displaySign` and `statusSummary` both rely on `isRecorded`, so rows and totals
 * go by the same test. `drawSignList` takes the results of both and keeps no state; a press on a
 * row's button hands the id back to the caller through `play`.
 */
import { html, render } from 'lit-html';
import { mixedText } from '../shell/kit/mixed-text';
import { listRow, rowButton, rowList } from '../shell/kit/rows';
import type { Lang } from '../store/app-state';
import { isRecord } from '../util/record';
import { DIALECT, isMechanismTest, isRecorded, isSign, isSpeech, type SignMap, type SignMapEntry } from './sign-map';

/** What the lists of signs say when the map says nothing else. */
export const SIGN_BUTTON_LABEL = 'قيد التسجيل عند الموقّع';
export const SIGNER_DEADLINE = '2026-12-07';
export const UNION_EMAIL = 'info@deaf-association.example';
export const UNION_EMAILED = '2026-12-06';
/**
 * This figure and the total below step in only where the map's `honestStatus` gives none.
 */
export const VEDAL_FROZEN_AT = 138;
export const VEDAL_TOTAL = 1243;

export type DisplaySign = ReturnType<typeof displaySign>;
export type SignStatusSummary = ReturnType<typeof statusSummary>;

/** An entry as people see it. */
export function displaySign(entry: SignMapEntry) {
  // Needs a clip as well as a status past 'awaiting-recording'. Without it `clipLinked` is false
  // too, whatever the entry says; with it, a missing `clipLinked` counts as true.
  const available = isRecorded(entry);
  return {
    id: entry.id,
    kind: entry.kind,
    status: entry.status,
    phrase: entry.phrase,
    dialect: entry.dialect || DIALECT,
    source: entry.source || 'jordanian-map',
    reviewStatus: entry.reviewStatus || 'not-reviewed',
    reviewedBy: entry.reviewedBy || null,
    available,
    clipLinked: available && entry.clipLinked !== false,
  };
}

/**
 * Signs and speech are counted apart, and an entry of another kind enters neither total. Mechanism
 * tests appear only in their own count.
 */
export function statusSummary(map: SignMap | null, entries: SignMapEntry[]) {
  const signs = counted(entries.filter(isSign));
  const speech = counted(entries.filter(isSpeech));
  const { union, vedal } = isRecord(map?.honestStatus) ? map.honestStatus : {};
  // A falsy value counts as not told: a `total` of 0 becomes undefined, and `??` then takes the
  // constant.
  const told = (record: unknown, name: string) => (isRecord(record) && record[name]) || undefined;
  return {
    totalSigns: signs.total,
    recordedSigns: signs.recorded,
    awaitingSigns: signs.missing,
    totalSpeech: speech.total,
    recordedSpeech: speech.recorded,
    awaitingSpeech: speech.missing,
    mechanismTestExcluded: true,
    mechanismTestCount: entries.filter(isMechanismTest).length,
    dialect: DIALECT,
    signerStatus: 'awaiting-signer',
    signerDeadline: SIGNER_DEADLINE,
    unionEmail: UNION_EMAIL,
    unionEmailed: told(union, 'emailed') ?? UNION_EMAILED,
    unionStatus: told(union, 'status') ?? 'awaiting-reply',
    vedalFrozenAt: told(vedal, 'frozenAt') ?? VEDAL_FROZEN_AT,
    vedalTotal: told(vedal, 'total') ?? VEDAL_TOTAL,
    vedalNote: 'learning/reference only — never mixed into the Jordanian map',
    signButtonLabel: SIGN_BUTTON_LABEL,
  };
}

/**
 * Of three entries, one recorded, one with a clip but still 'awaiting-recording' and one with a
 * null clip, this gives total 3, recorded 1, missing 2.
 */
export function counted(entries: SignMapEntry[]) {
  const recorded = entries.filter(isRecorded).length;
  return { total: entries.length, recorded, missing: entries.length - recorded };
}

interface SignList {
  lang: Lang;
  signs: DisplaySign[];
  summary: SignStatusSummary;
  play: (id: string) => void;
}

/** Every phrase with its state; those that are recorded can be played. */
export function drawSignList(place: HTMLElement, { lang, signs, summary, play }: SignList): void {
  const say = (ar: string, en: string) => (lang === 'en' ? en : ar);
  const { recordedSigns, totalSigns, recordedSpeech, totalSpeech } = summary;
  const head = say(
    `إشارات مسجَّلة: ${recordedSigns} من ${totalSigns} — بانتظار موقّع أصمّ معتمد. مقاطع كلام مسجَّلة: ${recordedSpeech} من ${totalSpeech}.`,
    `Recorded signs: ${recordedSigns} of ${totalSigns} — awaiting a certified deaf signer. Recorded speech clips: ${recordedSpeech} of ${totalSpeech}.`,
  );
  const row = ({ id, phrase, available, reviewStatus }: DisplaySign) => {
    const [stateAr, stateEn] = stateOf(available, reviewStatus);
    const button = available
      ? rowButton(say('شغّل الإشارة', 'Play sign'), () => play(id), { of: phrase.ar })
      : html`<button class="btn" disabled aria-disabled="true">${mixedText(SIGN_BUTTON_LABEL)}</button>`;
    // Without an English phrase this is undefined or '', and lit-html draws nothing for either.
    const english = phrase.en && html` · ${mixedText(phrase.en)}`;
    return listRow({
      title: phrase.ar,
      details: html`${say(stateAr, stateEn)} · <bdi>${DIALECT}</bdi>${english}`,
      controls: button,
    });
  };
  const none = html`<div class="empty-note">${say('خريطة الإشارات لم تُحمَّل بعد.', 'The sign map has not loaded yet.')}</div>`;
  render(html`<div class="note note-box">${head}</div>${signs.length > 0 ? rowList(signs, row) : none}`, place);
}

/**
 * Availability is asked first, so a review status on an unrecorded entry has no effect. After that
 * `reviewStatus` decides, not `status`: an entry with status 'reviewed' but no `reviewStatus`
 * reads as a draft, because `displaySign` fills in 'not-reviewed'.
 */
function stateOf(available: boolean, reviewStatus: string): [ar: string, en: string] {
  if (!available) {
    return [
      'غير متوفرة بعد — بانتظار تسجيل موقّع معتمد',
      'Not available yet — awaiting recording by a certified signer',
    ];
  }
  return reviewStatus === 'reviewed' || reviewStatus === 'reviewed-by-specialist'
    ? ['مسجَّلة ومراجَعة من مختص', 'Recorded and reviewed by a specialist']
    : ['مسجَّلة — تجريبي، غير مراجَعة', 'Recorded — draft, not reviewed'];
}
