import { languageOf } from '../language-of';
import type { Answer } from './answer';
import { saying } from './demos';

const TICKET = /^\[دعم بكسارو فورلا\] تذكرة (KQ-\d{8}-\d{4})$/m;
/** From the title to the end of the text; between them stands a line of the app's. */
const OWN_WORDS = /\nالعنوان: ([\s\S]*?)\n(?:المرفقات \(|الحالة المحلية للتذكرة: )/;
const APP_LINE = /^(?:نص التذكرة|رد إضافي من المستخدم):$/m;

/** Answers a message of the app's support room, and quotes the reference by which the room finds answers again. */
export function aboutTicket(command: string, origin: string): Answer | undefined {
  const [, ref] = TICKET.exec(command) ?? [];
  if (!ref) return undefined;
  const [, words = ''] = OWN_WORDS.exec(command) ?? [];
  // The app's own lines are Arabic, whatever the user writes.
  const language = languageOf(words.replace(APP_LINE, ''));
  return saying({
    ar: `وصلت رسالتك عن التذكرة ${ref}. أنا المساعد المحلي: أؤكد وصولها، ولا يقرؤها هنا أحد.`,
    en: `Your message about ticket ${ref} has arrived. I am the local assistant: I confirm that, and nobody reads it here.`,
  })(language, origin);
}
