import { parseAutomationCommand } from '../../../../../src/agent/automation-command';
import { westernDigits } from '../../../../../src/util/number';
import { ammanClock } from '../../../../../src/util/time';
import type { Context } from '../deed';
import { thingsIn } from '../reading/things';
import type { Said } from '../reading/when';
import { wordsOf } from '../reading/words';
import type { Kind } from './examples';
import { amountOf, type Request, whenOf } from './request';

/*
 * The assistant's own sentences stand on buttons, and are known by no learning: behind a colon each word is the user's own.
 */

const AMOUNT = '(?<amount>(?:[\\d.]+ )?(?:JD|(?:دينار|دنانير)\\S*?(?: واحد)?))';
const OWN: [Kind, string][] = [
  ['remind', 'ذكّرني {when}: {what}'],
  ['remind', 'Remind me {when}: {what}'],
  ['task.add', 'أضف مهمة (?:بلا يوم|{when}): {what}'],
  ['task.add', 'Add a task (?:without a day|{when}): {what}'],
  ['task.done', 'أنجزت مهمة {what}'],
  ['task.done', 'I finished the task {what}'],
  ['tasks', 'ما مهامي|What are my tasks'],
  ['day', 'ماذا عندي {when}'],
  ['day', 'What do I have {when}'],
  ['recall', 'متى (?:موعد {what}|مواعيدي)'],
  ['recall', 'When (?:is my {what}|are my appointments)'],
  ['remember', '(?:تذكّر|Remember): {what}'],
  ['shop.add', 'أضف {items} إلى قائمة التسوق'],
  ['shop.add', 'Add {items} to the shopping list'],
  ['shop.bought', '(?:اشتريت من القائمة|I bought from the list): {items}'],
  ['shop.remove', 'شيل {items} من القائمة'],
  ['shop.remove', 'Take {items} off the list'],
  ['shop.list', 'ماذا على قائمتي|What is on my list'],
  ['spend', `(?:سجّل مصروفاً|Note an expense of) ${AMOUNT}(?: {when})?: {what}`],
  ['spent', 'كم صرفت(?: على {what})? {when}'],
  ['spent', 'What did I spend(?: on {what})? {when}'],
  ['bill.add', `سجّل فاتورة {what} ${AMOUNT}(?:، آخر موعد {when})?`],
  ['bill.add', `Note the {what} bill of ${AMOUNT}(?:, due {when})?`],
  ['bill.paid', `دفعت فاتورة {what}(?: ${AMOUNT})?`],
  ['bill.paid', `I paid the {what} bill(?: ${AMOUNT})?`],
  ['bills', 'ما فواتيري|What are my bills'],
  ['price.note', `(?:سجّل سعر|Note the price of) {what}: ${AMOUNT}(?: (?:عند|at) {place})?`],
  ['price.ask', '(?:كم سعر|What is the price of) {what}'],
  ['price.ask', 'ما الأسعار في دفتري|Which prices are in my book'],
];
const patterns = OWN.map(([kind, sentence]) => ({
  kind,
  pattern: new RegExp(`^(?:${sentence.replace(/\{(\w+)\}/g, '(?<$1>.+?)')})[.؟?]?$`, 'u'),
}));

/** The app sets reminders at its own commands, and may have ended before it heard of them. */
function commandRequest(said: string): Request | undefined {
  const asked = parseAutomationCommand(said);
  if (!asked || !('action' in asked) || asked.action !== 'chat_reminder') return undefined;
  const [day = '', hour = ''] = asked.kind === 'once' ? ammanClock(asked.runAt).split(' ') : [];
  const when: Said = day ? { days: [day], times: [hour] } : { days: [], times: [asked.time], rhythm: 'daily' };
  return { kind: 'remind', what: asked.note, items: [], when, isClear: true, words: wordsOf(said) };
}

export function ownRequest(message: string, context: Context): Request | undefined {
  const said = message.trim();
  const command = commandRequest(said);
  if (command) return command;
  for (const { kind, pattern } of patterns) {
    const found = pattern.exec(said);
    if (!found) continue;
    const { what = '', when, items, amount, place } = found.groups ?? {};
    const read = whenOf(when ? [wordsOf(when)] : [], context, kind.startsWith('spen') ? 'last' : 'next');
    // Of a month it is read from the words.
    if (read.isUnclear && kind !== 'spent') continue;
    const listed = items ? thingsIn(wordsOf(items)) : { items: [], isClear: true };
    // "Add milk and eggs to the shopping list" is somebody else's.
    if (!listed.isClear || (kind === 'bill.paid' && /\d/.test(westernDigits(what)))) continue;
    return {
      kind,
      what,
      place,
      items: listed.items,
      amount: amount ? amountOf(wordsOf(amount)) : undefined,
      when: read,
      isClear: true,
      words: wordsOf(said),
    };
  }
  return undefined;
}
