import { expect, test } from 'vitest';
import { texts } from '../../../../src/shell/strings';
import type { Lang } from '../../../../src/store/app-state';
import { catalogueAnswers } from '../../features/profession-catalogue';
import { openFeatures } from '../../features/test-requests';
import type { Reply } from '../answer';
import { createAssistant } from '../assistant';
import type { Hands } from '../deeds/hands';
import { demos, sentenceFor } from '../demos';
import type { Question } from '../question';
import { REQUESTS } from '../requests';
import { pageAnswers } from './offered';

/*
 * Whatever the app proposes to say is sent here as the page sends it. A new suggestion, chip or idea without an answer of
 * its own fails.
 */

const assistant = createAssistant(() => undefined);
const request = openFeatures()('salma');
const hands: Hands = { read: (path) => request('GET', path), change: request };
const salma = { name: 'سلمى', businessName: 'مخبز سلمى', profession: 'خبازة', instructions: '', history: [] };

async function answerTo(question: Pick<Question, 'command' | 'lang'> & Partial<Question>): Promise<Reply> {
  const { reply, compose } = assistant({ ...salma, ...question }, '');
  return reply ?? (await compose?.()) ?? { reply: '' };
}

const EXAMPLE = /^.*(?:مثال|مثلاً|[Ee]xample): /;
const languages = ['ar', 'en'] as const;

/** The page proposes one, three or four sentences under a common name, so that a fifth is looked for here too. */
const PROPOSED =
  /^(?:sug\d|tryExample|start\w+Sub|techSpec_\w+|hairAsk\w+|assetsAskChat|recipesAskChat|market\w*AskRequest|modes\w+Request\w*)$/;

const ofThePage = Object.entries(texts)
  .filter(([key]) => PROPOSED.test(key) || key in pageAnswers)
  .flatMap(([key, text]) =>
    languages.map(
      (lang) =>
        [
          lang,
          String(text[lang]).replace(EXAMPLE, '') + (key.startsWith('techSpec_') ? ': {profession}' : ''),
        ] as const,
    ),
  )
  .map(([lang, text]) => [lang, text.replace(/\{\w+\}/, { ar: 'بندورة', en: 'tomatoes' }[lang])] as const);

/** The assistant never sees these. */
const DONE_BY_APP = /^(?:افتح|open|تذكير مرة واحدة:|remind once:|أتمتة:|automation:) /;

const sentences = [
  ...ofThePage,
  ...catalogueAnswers.flatMap(({ ar, en }) => [['ar', ar] as const, ['en', en] as const]),
  ...['أرسل لي موجز اليوم', 'أرسل لي موجزاً عن: أسعار الطحين', 'أرسل لي موجزاً عن: رمضان'].map(
    (text) => ['ar', text] as const,
  ),
  ...['ترجم Good morning إلى العربية', 'ابحث بالإنترنت عن مخطط شاحن', 'حلّل منافسي مهنتي'].map(
    (text) => ['ar', text] as const,
  ),
  ...[{ ar: 'مساعدة', en: 'help' }, ...REQUESTS.map(({ example }) => example)].flatMap((text) =>
    languages.map((lang) => [lang, text[lang]] as const),
  ),
];

test.each([
  ['an account', { hands }],
  ['a guest', { isGuest: true, name: undefined, businessName: undefined, profession: undefined }],
])('what the app proposes to say to %s is answered', async (_, who) => {
  const left = new Set<string>();
  const send = async (command: string, lang: Lang) => {
    const answer = await answerTo({ command, lang, ...who });
    if (!answer.reply || answer.source === 'introduction' || answer.reply.includes('لا أستطيع')) left.add(command);
    return (answer.professionButtons ?? []) as { prompt: string }[];
  };
  for (const [lang, command] of sentences) {
    const proposed = (await send(command, lang)).filter(({ prompt }) => !DONE_BY_APP.test(prompt));
    for (const { prompt } of proposed) await send(prompt, lang);
  }
  expect([...left]).toEqual([]);
});

test('each kind of reply is shown to whoever asks for it, and to nobody else', async () => {
  const answers = await Promise.all(demos.map((demo) => answerTo({ command: sentenceFor(demo, 'ar'), lang: 'ar' })));
  expect(answers.filter(({ source }) => source === 'introduction')).toEqual([]);
  expect(await answerTo({ command: 'Show me a picture', lang: 'en' })).toMatchObject({ media: { kind: 'image' } });
  expect(await answerTo({ command: 'picture', lang: 'en' })).toMatchObject({ source: 'introduction' });
});
