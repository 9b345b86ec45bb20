import { isRecord } from '../../util/record';
import { isRefusal } from '../../util/refusal';
import type { TextKey } from '../strings';
import { clientErrors } from '../strings/client-errors';
import { currentLang, t } from './language';

const TECHNICAL =
  /HTTP\s*(?:\d{3}|0\b)|Failed to fetch|NetworkError|network error|BRIDGE_[A-Z_]+|TypeError|ReferenceError|SyntaxError|QuotaExceededError|AbortError|ERR_[A-Z_]+|\bundefined\b|\[object/;
const FAILURE_WORDS =
  /تعذّر|تعذر|فشل|لم يكتمل|ما اكتمل|لم يتم|خطأ|غير متاح|غير متوفر|رُفض|رفض|انتهت صلاحية|أعد المحاولة|failed|failure|error|unavailable|could not|not sent/i;
const ARABIC_LETTER = /[\u0600-\u06FF]/;
/** An English end of an Arabic sentence, after a dash. A bare hyphen counts only after white space: it joins words too. */
const LATIN_TAIL = /(?:\s*—|\s+-)\s*[A-Za-z][A-Za-z0-9 _.:/-]*$/;

/** Whether a text speaks to engineers and not to the user. */
export function isTechErrText(text: unknown): boolean {
  return TECHNICAL.test(String(text ?? ''));
}

/** Whether a text reports a failure, which must not vanish before it is read. */
export function isFailureReport(text: string): boolean {
  return FAILURE_WORDS.test(text);
}

/** A reason in the reader's language, as far as the app has worded it itself. */
export function readableReason(reason: string): string {
  return (currentLang() === 'en' && clientErrors.get(reason)) || reason;
}

/** A sentence for the user about any error: the error's own words where they can be read, else the fallback. */
export function safeErrMsg(error: unknown, fallback: TextKey = 'genericFailNote'): string {
  const text = readableReason(plainText(error));
  const foreign = currentLang() !== 'en' && !ARABIC_LETTER.test(text) && /[A-Za-z]{4}/.test(text);
  return text === '' || isTechErrText(text) || foreign ? t(fallback) : text;
}

/** What has failed, and why where it was refused for a reason. */
export function failureAndReason(failed: TextKey, error: unknown): string {
  const reason = isRefusal(error) ? safeErrMsg(error, failed) : t(failed);
  return reason === t(failed) ? reason : `${t(failed)} — ${reason}`;
}

/** A failure that the platform client words in Arabic alone: who reads English gets the general text. */
export function clientFailure(message: string | undefined, fallback: TextKey): string {
  return (currentLang() === 'ar' && message) || t(fallback);
}

/** What a toast shows of a text: under the Arabic interface, nothing technical and no English tail. */
export function cleanToastMsg(message: unknown): string {
  const text = String(message ?? '');
  if (currentLang() === 'en') return readableReason(text);
  if (isTechErrText(text)) return t('genericFailNote');
  return ARABIC_LETTER.test(text) ? text.replace(LATIN_TAIL, '') : text;
}

function plainText(error: unknown): string {
  const text = isRecord(error) && 'message' in error ? error.message : error;
  return String(text ?? '').trim();
}
