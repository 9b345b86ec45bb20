/*
 * Turns replies, tracked records and errors into the sentences that the card shows. Missing parts
 * of a reply are left out or replaced by a fixed word, so a null reply still gives a sentence.
 * Functions for failures meet in failureText, which chooses between the error's own message and a
 * general note. Apart from liveState, which gives a template because its test results need their
 * own direction, the results are plain strings.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { messageOf } from '../../platform/platform-error';
import { isTechErrText } from '../../shell/kit/failure-text';
import { arabicLine } from '../../shell/kit/mixed-text';
import { textIn } from '../../shell/strings';
import { type AnyRecord, isRecord } from '../../util/record';
import { asText, cut } from '../../util/text';
import { displayDate, displayMoment } from '../../util/time';
import type { analyseRequest } from './analysis';
import { FactoryError } from './factory-error';
import { skillStatusLabel, stageLabel } from './factory-labels';
import type { FoundryRequest } from './tracked-requests';

/** What the factory's card says in Arabic, whichever language the app is in. */

export function analysisText({
  nearestKinds,
  catalogMatches,
  liveInstalledMatch,
  missing,
}: ReturnType<typeof analyseRequest>): string {
  // A kind "notes" found three times reads "notes (3)".
  const kinds = nearestKinds.map(({ kind, count }) => `${kind} (${count})`).join('، ');
  const close = catalogMatches.map(({ name }) => name).join('، ');
  // Undefined while the live skills aren't known, and empty when they are but none fits. The two
  // get different sentences below.
  const installed = liveInstalledMatch?.map(({ name }) => name).join('، ');
  return [
    'تحليل محلي — من الكتالوج على جهازك، ليس تحليل المنصة ولا ذكاء اصطناعي.',
    kinds && `أقرب الأنواع: ${kinds}`,
    close ? `مهارات قريبة في الكتالوج: ${close}` : 'لا مهارات قريبة في الكتالوج.',
    liveInstalledMatch
      ? installed
        ? `مثبت حياً يغطي الطلب: ${installed}`
        : 'لا مهارة مثبتة حياً تغطي الطلب.'
      : 'الحالة الحية لم تُجلب بعد.',
    missing.length && `الناقص: ${missing.join('؛ ')}`,
  ]
    .filter(Boolean)
    .join(' ');
}

export function sentText(reply: AnyRecord | null): string {
  const state = ` — المرحلة: ${stageLabel(reply?.stage)} — الحالة: ${skillStatusLabel(reply?.status)}`;
  // An approval number comes before a key: such a request waits for a decision, so the reader is
  // sent to the approvals and not to the refresh button.
  if (reply?.approvalId) {
    return `أُرسل طلب البناء إلى ديوان الموافقات — رقم الطلب: ${reply.approvalId}${state}. ينتظر قرار الأدمن، وتجد هنا في ورشة المهارات ما يقرّره.`;
  }
  const key = asText(reply?.skillKey || reply?.key) || '؟';
  return `أُرسل الطلب إلى المصنع: المفتاح ${key}${state}. التتبع الحي من زر «حدّث الحالة من المنصة» أدناه.`;
}

export function notSentText(error: unknown): string {
  // Without an answer nobody knows whether it was.
  const isUnanswered = error instanceof FactoryError && error.isUnanswered;
  // Without a lead the error's message stands alone, and failureText trims the space that would
  // precede it.
  return failureText(isUnanswered ? '' : 'لم يُرسَل الطلب:', error);
}

/** The test results stand as the platform wrote them. */
export function liveState(key: string, reply: AnyRecord | null, request: FoundryRequest | null): TemplateResult {
  const { stage, status } = isRecord(reply?.lifecycle) ? reply.lifecycle : {};
  // The reply's lifecycle wins, field by field, and the tracked record fills the gaps. The record
  // can be null when the skill isn't tracked.
  const state = `${stageLabel(stage || request?.stage)} — ${skillStatusLabel(status || request?.status)}`;
  const results = request?.testResults;
  const tested = results ? 'نتائج الاختبار كما وردت من المنصة:' : 'لا نتائج اختبار منشورة بعد.';
  // The results are JSON, so they get a paragraph of their own that runs from left to right, cut
  // at 300 to keep the card short.
  return html`${arabicLine(`الحالة الحية لـ ${key}: المرحلة ${state}. ${tested}`)}
    ${results ? html`<p dir="ltr">${cut(JSON.stringify(results), 300)}</p>` : nothing}`;
}

export function installText(reply: AnyRecord | null): string {
  // Number and end are each optional: with approval 12 and no expiry, the sentence names 12 and
  // says nothing of an end.
  const number = reply?.approvalId ? ` — رقم الطلب: ${reply.approvalId}` : '';
  const end = reply?.expiresAt ? ` — ينتهي: ${displayMoment(reply.expiresAt)}` : '';
  return `أُنشئ طلب موافقة للتثبيت${number}${end}. الاعتماد من غرفة الموافقات.`;
}

export function trackedText({ stage, status, lastCheckedAt }: FoundryRequest): string {
  // The time of the last attempt, not of the last success: the refresh of all requests sets it
  // after failures too.
  const checked = lastCheckedAt ? `آخر تحقق: ${displayDate(lastCheckedAt)}` : 'لم تُتحقق حياً بعد';
  return `المرحلة: ${stageLabel(stage)} — الحالة: ${skillStatusLabel(status)} — ${checked}`;
}

/** Why something failed, after what it was; the error's own words, but for those that speak to engineers. */
export function failureText(what: string, error: unknown, unknown = 'خطأ غير معروف'): string {
  // An error without a message gets the fallback, and the test for technical wording is then made
  // on whichever text was chosen.
  const message = messageOf(error) || unknown;
  return `${what} ${isTechErrText(message) ? textIn('genericFailNote') : message}`.trim();
}
