import { readFileSync } from 'node:fs';
import type { Page } from 'playwright';
import { STARTER_WORDS } from '../local/platform/features/crossword-words';
import { LETTERS } from '../local/platform/features/mailbox';
import { COORDINATOR, EXPERTS } from '../src/agent/experts/roster';
import { LESSONS } from '../src/support/learning/lessons';
import { usedAccount, usedExperts, usedPhone, usedTickets } from './used-phone';

const WRITTEN = JSON.stringify([usedPhone(''), usedAccount, usedExperts(''), usedTickets(''), 'ليان الخطيب', LETTERS]);

/** What is Arabic for everybody, by its place. */
const FOR_EVERYBODY: Record<string, string> = {
  about: [
    'عن المهندس',
    'المهندس صاحب فكرة بكسارو',
    'مقطع مرجعي صامت للمهندس',
    'هذه نسخة محلية من منصة بكسارو، يشغّلها مطوّر على جهازه للتجربة',
    'استمع للسيرة',
    'إيقاف السرد',
    'صوت متصفح مؤقت — ليس صوت بكسارو',
  ].join(),
  drawer: 'عن المهندس',
  settings: 'بكسارو فورلا',
  // Each language by its own name. The drawer shows behind the dialog.
  dialog: 'العربية، اردو، عن المهندس',
  login: 'العربية، بكسارو',
  experts: JSON.stringify([COORDINATOR, EXPERTS]),
  education: JSON.stringify(LESSONS),
  // What was done before midnight, looked at after it.
  activityLog: 'أمس',
  'room account': 'صباحاً، ظهراً، عصراً، مساءً',
  // The request names its language in Arabic.
  'panel translate':
    'الإنجليزية، العربية، الفرنسية، الإسبانية، الألمانية، التركية، الإيطالية، البرتغالية، الروسية، الأردية، الهندية، الصينية',
  'room sign': `${readFileSync('public/signs/sign-map.json', 'utf8')} قيد التسجيل عند الموقّع`,
  'room play': JSON.stringify(STARTER_WORDS),
};

/** The texts of an English place, read or heard, that are Arabic though nobody wrote them so. */
export async function arabicTexts(app: Page, place: string): Promise<string[]> {
  const known = WRITTEN + (FOR_EVERYBODY[place] ?? '');
  const isForeign = (text: string) =>
    (text.match(/[\u0621-\u064a][\u0621-\u0652 ]*/g) ?? []).some((words) => !known.includes(words.trim()));
  return (await app.evaluate(shownTexts)).filter(isForeign).map((text) => `“${text}” is Arabic`);
}

function shownTexts(): string[] {
  // A choice shows once its list is opened.
  const parts = [...document.querySelectorAll('body *')].filter((part) =>
    (part.closest('select') ?? part).checkVisibility(),
  );
  const texts = parts.flatMap((part) => [
    ...[...part.childNodes].flatMap((node) => (node instanceof Text ? [node.data] : [])),
    ...['aria-label', 'aria-description', 'title', 'placeholder', 'alt'].map((name) => part.getAttribute(name) ?? ''),
  ]);
  return [...new Set(texts.map((text) => text.trim()))];
}
