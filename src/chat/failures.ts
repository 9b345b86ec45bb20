/** What a failure text of the platform reports; the noun is the service that it names. */
export interface FailureMatch {
  kind: 'failed' | 'quota' | 'timeout' | 'disabled' | 'role' | 'scope';
  noun: string;
}

/** The platform's failure texts, in the order in which they are tried. Each row finds its noun, or an empty one. */
const forms: [kind: FailureMatch['kind'], noun: (text: string) => string | undefined][] = [
  ['failed', whole(/^لم يكتمل (?:قراءة|تنفيذ|إرسال) (.+) الآن\. أعد المحاولة بعد قليل\.?$/)],
  ['failed', whole(/^(?:Reading|Creating|Sending) (.+) did not complete just now\. Try again shortly\.?$/)],
  ['quota', holding('رفض الطلب مؤقتًا لتجاوز الحصة', 'temporarily refused the request because the quota')],
  ['timeout', whole(/^(?:استغرق الإجراء وقتًا أطول من المهلة|The action took longer than the allowed time)()/)],
  ['disabled', holding('هذه الأداة معطّلة من بوابة الأدوات', 'غير مفعّلة على الخادم')],
  ['disabled', holding('disabled in the tool gateway', 'not enabled on the server')],
  ['role', holding('يحتاج صلاحية تعديل كاملة', 'needs full edit permission')],
  ['scope', between('لا يمنح ', '.', '،')],
  ['scope', between('صلاحية ', ' انتهت أو أُلغيت')],
  ['scope', between('does not grant ', '.')],
  ['scope', between('The ', ' permission expired')],
];

export function failureCardFor(text: string): FailureMatch | undefined {
  const given = text.trim();
  for (const [kind, nounIn] of forms) {
    const noun = nounIn(given);
    if (noun !== undefined) return { kind, noun: noun.trim() };
  }
  return undefined;
}

function whole(form: RegExp) {
  return (text: string) => form.exec(text)?.[1];
}

function holding(...parts: string[]) {
  return (text: string) => (parts.some((part) => text.includes(part)) ? '' : undefined);
}

/** The shortest text between the two. A pattern would read a long text again from each of its beginnings. */
function between(before: string, ...after: string[]) {
  return (text: string) => {
    const first = text.indexOf(before);
    if (first < 0) return undefined;
    const ends = after.map((mark) => text.indexOf(mark, first + before.length + 1)).filter((end) => end >= 0);
    if (ends.length === 0) return undefined;
    const end = Math.min(...ends);
    return text.slice(text.lastIndexOf(before, end - before.length - 1) + before.length, end);
  };
}

/** The permission that an enable-access button asks for, by the noun of the failure. */
const needs = new Map([
  ['البريد', 'gmail.read'],
  ['مسودة بريد', 'gmail.write'],
  ['إرسال بريد', 'gmail.send'],
  ['المواعيد', 'calendar.read'],
  ['موعد في التقويم', 'calendar.write'],
  ['الملفات', 'drive.app'],
  ['ملف في Drive', 'drive.app'],
  ['الجداول', 'sheets.read'],
  ['قناة YouTube', 'youtube.read'],
  ['Gmail', 'gmail.read'],
  ['Gmail drafts', 'gmail.write'],
  ['sending email', 'gmail.send'],
  ['Calendar', 'calendar.read'],
  ['Calendar events', 'calendar.write'],
  ['Drive files', 'drive.app'],
  ['Sheets', 'sheets.read'],
  ['YouTube channel', 'youtube.read'],
]);

export function needOfFailure({ noun }: FailureMatch): string {
  return needs.get(noun) ?? '';
}
