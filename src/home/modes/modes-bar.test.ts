import { beforeEach, expect, test, vi } from 'vitest';
import { renderChat } from '../../chat/conversation-view';
import { revealHomeBlock } from '../../organiser/home-blocks';
import { type Answer, fakeHost, lateAnswer } from '../../platform/fake-host';
import { readAgain } from '../../shell/kit/account/opening-reads';
import { t } from '../../shell/kit/language';
import { noteAccountChange } from '../../store/account';
import { activeConversation } from '../../store/conversations';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import { MINUTE_MS } from '../../util/time';
import './modes-bar';

const READ = 'GET /api/vorla/modes';
const SAVE = 'POST /api/vorla/modes';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
});

const place = (id: string) => document.getElementById(id) as HTMLElement;
const current = () => document.querySelector('[data-mode][aria-pressed=true]')?.getAttribute('data-mode');
const tap = (selector: string) => document.querySelector<HTMLElement>(selector)?.click();
const toasted = () => document.querySelector('#toast span')?.textContent;
const modes = (currentMode: string, places: object[] = []): Answer => ({ body: { currentMode, places, actions: [] } });

async function draw(answers: Record<string, (Answer | Promise<Answer>)[]>) {
  const sent = fakeHost(answers);
  renderChat();
  await settled();
  return (to: string) => sent.filter((request) => request.to === to).map(({ body }) => JSON.parse(body ?? 'null'));
}

test('the answer to an earlier tap does not replace that to a later one', async () => {
  const late = lateAnswer();
  await draw({ [READ]: [modes('general')], [SAVE]: [late.promise, modes('mosque')] });
  tap('[data-mode=work]');
  tap('[data-mode=mosque]');
  await vi.waitFor(() => expect(current()).toBe('mosque'));
  late.resolve(modes('work'));
  await settled();
  expect(current()).toBe('mosque');
});

test('a bar that stands open is read again when somebody comes back, and its price book with it', async () => {
  const prices = 'GET /api/vorla/market-prices';
  const sentTo = await draw({ [READ]: [modes('market')], [prices]: [{ body: { prices: [] } }] });
  revealHomeBlock(['modesBar']);
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * MINUTE_MS);
  readAgain();
  await settled();
  vi.restoreAllMocks();
  expect([READ, prices].map((path) => sentTo(path).length)).toEqual([3, 3]);
});

test('who taps back before the answer has come gets the old mode', async () => {
  const late = lateAnswer();
  const sentTo = await draw({ [READ]: [modes('general')], [SAVE]: [late.promise, modes('general')] });
  tap('[data-mode=work]');
  tap('[data-mode=work]');
  tap('[data-mode=general]');
  late.resolve(modes('work'));
  await settled();
  expect([current(), sentTo(SAVE)]).toEqual(['general', [{ currentMode: 'work' }, { currentMode: 'general' }]]);
});

test('what could not be read is not told as empty, and is read again at a tap alone', async () => {
  const sentTo = await draw({ [READ]: [500, modes('home', [{ id: 3, label: 'Costa', mode: 'spa' }])] });
  expect(place('modesPlaces').textContent).toContain(t('modesLoadError'));
  renderChat();
  window.BexaroModes.reload();
  expect(sentTo(READ)).toHaveLength(1);
  tap('#modesPlaces .btn');
  await vi.waitFor(() => expect(place('modesPlaces').textContent).toMatch(/Costa.* — عام/));
});

test('nothing of one account reaches the next', async () => {
  const [firstRead, firstChange] = [lateAnswer(), lateAnswer()];
  const sentTo = await draw({ [READ]: [firstRead.promise, modes('church')], [SAVE]: [firstChange.promise] });
  tap('[data-mode=work]');
  signInAs('b@example.com');
  noteAccountChange();
  renderChat();
  await vi.waitFor(() => expect(current()).toBe('church'));
  firstRead.resolve(modes('home'));
  firstChange.resolve(modes('work'));
  await settled();
  expect([current(), sentTo(READ).length]).toEqual(['church', 2]);
  signInAs('');
  noteAccountChange();
  renderChat();
  expect([place('modesBar').hidden, place('modesBar').childElementCount]).toEqual([true, 0]);
});

test('a new profession brings its own requests', async () => {
  const chips = { body: { currentMode: 'work', places: [], actions: [{ id: 'a', en: 'Write a quote' }, { id: 'b' }] } };
  await draw({ [READ]: [modes('work'), chips] });
  expect(place('modesCard').textContent).toContain('أضف مهنتك');
  state.profession = 'نجار';
  renderChat();
  const labels = () => [...document.querySelectorAll('[data-mode-action]')].map((chip) => chip.textContent?.trim());
  await vi.waitFor(() => expect(labels()).toEqual(['Write a quote']));
});

test('a place needs its name and consent, is made once, and folds its form', async () => {
  const made = modes('general', [{ id: 1, label: 'مقهى', mode: 'work' }]);
  const sentTo = await draw({ [READ]: [modes('general'), made], [SAVE]: [made] });
  const [name, consent] = ['modesPlaceLabel', 'modesPlaceConsent'].map(place) as HTMLInputElement[];
  if (!name || !consent) throw new Error('The form is missing');
  tap('#modesPlaceAddBtn');
  expect(toasted()).toBe('اكتب اسم المكان أولاً');
  name.value = ' مقهى ';
  tap('#modesPlaceAddBtn');
  expect(toasted()).toBe('وافق على ربط المكان أولاً');
  consent.checked = true;
  tap('#modesPlaceAddBtn');
  tap('#modesPlaceAddBtn');
  await vi.waitFor(() => expect(toasted()).toBe('حُفظ المكان'));
  expect(sentTo(SAVE)).toEqual([{ action: 'addPlace', label: 'مقهى', mode: 'work', consent: true }]);
  expect(place('modesPlaces').textContent).toContain('مقهى — شغل');
  expect(localStorage.getItem('bexaro.vorla.modesPlaceForm.v1')).toBe('{"collapsed":true}');
  tap('#modesPlaceAddAnotherBtn');
  await settled();
  expect([place('modesPlaceLabel'), place('modesPlaceConsent')]).toMatchObject([{ value: '' }, { checked: false }]);
});

test.each([false, true])(
  'the card of the place where somebody is comes into view, unless they went on: %s',
  async (goesOn) => {
    const places = [{ id: 1, label: 'سوق السكر', mode: 'market' }];
    const late = lateAnswer();
    await draw({ [READ]: [modes('general', places)], [SAVE]: [late.promise] });
    const shown = vi.spyOn(Element.prototype, 'scrollIntoView').mockClear();
    tap('[data-place-here]');
    if (goesOn) place('chatLog').dispatchEvent(new Event('pointerdown', { bubbles: true }));
    late.resolve(modes('market', places));
    await vi.waitFor(() => expect(current()).toBe('market'));
    await settled();
    expect(shown.mock.contexts).toEqual(goesOn ? [] : [place('modesCardInner')]);
  },
);

test('what is typed goes into the request, as far as a name reaches', async () => {
  await draw({ [READ]: [modes('mosque')] });
  const asked = () => activeConversation()?.messages.findLast(({ role }) => role === 'user')?.text;
  tap('#modesQuranAskBtn');
  expect(asked()).toBe('اتلُ عليّ من القرآن الكريم بتجويد كامل');
  (place('modesSurahInput') as HTMLInputElement).value = ` ${'س'.repeat(100)}`;
  tap('#modesQuranAskBtn');
  expect(asked()).toBe(`اتلُ عليّ سورة ${'س'.repeat(80)} بتجويد كامل`);
});

test('a tap on a recipe shows all of it as it was written', async () => {
  const soup = { id: 1, name: 'شوربة', ingredients: 'كوب عدس\n2 بصل', steps: 'اغسل العدس\nاسلقه' };
  await draw({ [READ]: [modes('home')], 'GET /api/vorla/recipes': [{ body: { recipes: [soup] } }] });
  expect(document.querySelector('[data-recipe] .sub')?.textContent).toBe('كوب عدس · 2 بصل');
  tap('[data-recipe] .row-open');
  const lines = [...document.querySelectorAll('.modal .info > *')].map(({ textContent }) => textContent);
  expect(lines).toEqual(['كوب عدس', '2 بصل', '', 'اغسل العدس', 'اسلقه']);
});

test('the filter of the recipes holds through another mode, asks nothing of the account, and ends with a new recipe', async () => {
  const recipes = [
    { id: 1, name: 'منسف', quick: false },
    { id: 2, name: 'فتوش', ingredients: 'خس', quick: true },
  ];
  const RECIPES = 'GET /api/vorla/recipes';
  const sentTo = await draw({
    [READ]: [modes('home')],
    [RECIPES]: [{ body: { recipes } }, { body: { recipes: recipes.slice(0, 1) } }],
    'POST /api/vorla/recipes': [{ body: { recipe: recipes[0] } }],
    [SAVE]: [modes('work'), modes('home')],
  });
  const names = () => [...document.querySelectorAll('[data-recipe] b')].map((name) => name.textContent?.trim());
  expect(names()).toEqual(['منسف', 'فتوش — سريعة']);
  tap('#modesCard .chip:nth-child(2)');
  for (const mode of ['work', 'home']) {
    tap(`[data-mode=${mode}]`);
    await vi.waitFor(() => expect(current()).toBe(mode));
  }
  expect([names(), sentTo(RECIPES).length]).toEqual([['فتوش — سريعة'], 1]);
  (place('recipeAddName') as HTMLInputElement).value = 'منسف';
  tap('#recipeAddSaveBtn');
  await vi.waitFor(() => expect(names()).toEqual(['منسف']));
  tap('#modesCard .chip:nth-child(2)');
  expect(place('recipesList').textContent).toContain(t('recipesFilteredOut'));
});
