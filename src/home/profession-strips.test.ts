/*
 * Drives the profession strips through the drawn page, with a mocked platform behind them. A test
 * sets the platform's answers, draws the conversation or reveals the block, waits for the reads to
 * settle, and then looks at the DOM and at the calls that were made. The first tests cover what is
 * shown and when it is read; the later ones tap an idea and follow its bundle through failures,
 * double taps and a change of account.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../style.css';
import { renderChat } from '../chat/conversation-view';
import { revealHomeBlock } from '../organiser/home-blocks';
import { closeDialogs } from '../shell/kit/dialog';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { noteAccountChange } from '../store/account';
import { appendMessage, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { keepProfessions } from '../store/professions';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import './profession-strips';

/**
 * The Arabic text defaults to the id, so idea('فرن') is dismissed under the same word that it
 * shows, while idea('2', '') is an entry without any text.
 */
const idea = (id: string, ar = id) => ({ id, ar, en: '' });
const platform = {
  fetchProfessionActions: vi.fn(),
  fetchProfessionIdeas: vi.fn(),
  fetchSmallBusinessIdeas: vi.fn(async () => ({ ideas: [] })),
  dismissProfessionIdea: vi.fn(async () => ({})),
  fetchNotebooks: vi.fn(async () => ({ notebooks: [] as object[] })),
  fetchAutomations: vi.fn(async () => [] as object[]),
  createNotebookOnPlatform: vi.fn(),
  createAutomation: vi.fn(async () => ({})),
};
const ideas = () => byId('professionIdeas');
const button = (within: Element | null, label: string) =>
  [...(within?.querySelectorAll('button') ?? [])].find(({ textContent }) => textContent?.trim() === label);
/**
 * Waits 20 ms of real time, so that chained promises and the redraws that follow them are through
 * before anything is checked.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
const reveal = () => revealHomeBlock(['professionChips', 'professionIdeas', 'smallBusinessIdeas']);

beforeEach(() => {
  closeDialogs();
  // This also drops one-time answers that an earlier test queued and did not use up; the answers
  // that the tests share are therefore set again below.
  vi.resetAllMocks();
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  platform.fetchProfessionActions.mockResolvedValue({
    prompts: [idea('1'), idea('2', ''), idea('3'), idea('4'), idea('5')],
  });
  platform.fetchProfessionIdeas.mockResolvedValue({ ideas: [idea('ولاء'), idea('صور')] });
  keepProfessions(['حلاق']);
  newConversation();
});

test('the first entries with a text show, and another profession brings its own', async () => {
  renderChat();
  await settled();
  renderChat();
  // The strip cuts to four entries before it drops blank ones: of 1 to 5 the first four stay, 2
  // has no text, and 5 does not move up into its place.
  expect([...byId('professionChips').querySelectorAll('.chip')].map((chip) => chip.textContent)).toEqual([
    '1',
    '3',
    '4',
  ]);
  // Two draws have happened by now, but the profession was the same in both, so the second did not
  // ask again.
  expect(platform.fetchProfessionIdeas).toHaveBeenCalledOnce();
  keepProfessions(['خباز']);
  platform.fetchProfessionIdeas.mockResolvedValue({ ideas: [idea('فرن')] });
  renderChat();
  await settled();
  expect(ideas().textContent).toContain('سأعمل على «فرن»');
  button(ideas(), t('profIdeasDismiss'))?.click();
  await settled();
  // With its only idea dismissed the strip hides instead of saying that there is nothing, because
  // the user has not revealed it here.
  expect([ideas().hidden, platform.dismissProfessionIdea.mock.lastCall]).toEqual([true, ['فرن']]);
});

test('in mid-conversation ideas load only once revealed, and a sign-out takes them away', async () => {
  // A message makes the conversation a begun one, in which the strips ask for nothing until they
  // are revealed.
  appendMessage(newConversation(), 'user', 'مرحبا');
  renderChat();
  expect(platform.fetchProfessionIdeas).not.toHaveBeenCalled();
  reveal();
  await settled();
  expect(ideas().querySelectorAll('article')).toHaveLength(2);
  expect(document.querySelector('.more-empty-card')).toBeNull();
  signInAs('');
  noteAccountChange();
  renderChat();
  expect(ideas().textContent?.trim()).toBe('');
});

test.each([
  ['a failure', () => platform.fetchProfessionIdeas.mockRejectedValue(new Error()), 'profIdeasLoadFailed'],
  ['no ideas', () => platform.fetchProfessionIdeas.mockResolvedValue({ ideas: [] }), 'profIdeasEmpty'],
] as const)('revealed ideas tell of %s', async (_, answer, note) => {
  answer();
  reveal();
  await settled();
  expect(ideas().textContent).toContain(t(note));
  expect(document.querySelector('.more-empty-card')).toBeNull();
});

test('a further try of a bundle makes only what is missing', async () => {
  // The creation fails with status 0, and of the two notebook lists the first is empty and the
  // second is refused, so nothing confirms whether the notebook exists.
  const lost = Object.assign(new Error(), { status: 0 });
  platform.createNotebookOnPlatform.mockRejectedValueOnce(lost);
  platform.fetchNotebooks.mockResolvedValueOnce({ notebooks: [] }).mockRejectedValueOnce(lost);
  const start = async () => {
    // The double click is deliberate: the call counts at the end hold only if the second tap
    // starts nothing of its own.
    button(document.querySelector('.modal'), t('ideaBundleStart'))?.click();
    button(document.querySelector('.modal'), t('ideaBundleStart'))?.click();
    await settled();
    return document.querySelector('.modal [role=status]')?.textContent;
  };
  renderChat();
  await settled();
  ideas().querySelector<HTMLElement>('article')?.click();
  expect(await start()).toContain('تعذّر إنشاء الحزمة');

  // The platform had made it all the same.
  platform.fetchNotebooks.mockResolvedValue({
    notebooks: [{ id: 5, title: 'ولاء', createdAt: '2027-01-01T09:00:00Z' }],
  });
  // Now the notebook is found, so only the automation is left to make; its creation fails, and the
  // list read after that is refused as well.
  platform.fetchAutomations.mockResolvedValueOnce([]).mockRejectedValue(lost);
  platform.createAutomation.mockRejectedValueOnce(lost);
  expect(await start()).toContain('لكن المهمة اليومية لم تُنشأ');

  // One that was made for another idea is enough.
  const earlier = { action: 'morning_summary', time: '09:00', createdAt: '2026-12-01T09:00:00Z' };
  // This automation is older than the notebook, yet it counts as the bundle's daily task, so the
  // third start creates nothing.
  platform.fetchAutomations.mockResolvedValue([earlier]);
  ideas().querySelector<HTMLElement>('article')?.click();
  expect(document.querySelectorAll('.modal')).toHaveLength(1);
  expect(await start()).toContain('أُنشئت الحزمة');
  // Counted over all three starts: one attempt at the notebook and one at the automation.
  expect(platform.createNotebookOnPlatform).toHaveBeenCalledExactlyOnceWith('ولاء', []);
  expect(state.notebooks).toMatchObject([{ title: 'ولاء', serverId: 5 }]);
  expect(platform.createAutomation).toHaveBeenCalledExactlyOnceWith('morning_summary', '09:00');
});

test('a sheet that is opened again during the first try makes no second notebook', async () => {
  let answer = (_: object) => {};
  platform.createNotebookOnPlatform.mockReturnValueOnce(
    new Promise((resolve) => {
      // Keeps the creation pending until the test calls answer, so that the second opening falls
      // into the middle of the first try.
      answer = resolve;
    }),
  );
  renderChat();
  await settled();
  for (const _ of ['first', 'again']) {
    ideas().querySelector<HTMLElement>('article')?.click();
    button(document.querySelector('.modal'), t('ideaBundleStart'))?.click();
    await settled();
  }
  const notebook = { title: 'ولاء', createdAt: '2027-01-01T09:00:00Z' };
  const summary = { action: 'morning_summary', time: '09:00', createdAt: '2027-01-01T09:00:01Z' };
  platform.fetchNotebooks.mockResolvedValue({ notebooks: [notebook] });
  platform.fetchAutomations.mockResolvedValueOnce([]).mockResolvedValue([summary]);
  // Only now does the creation finish; the sheet that was opened last must still report success.
  answer({ notebook });
  await settled();
  expect(document.querySelector('.modal [role=status]')?.textContent).toContain('أُنشئت الحزمة');
  expect(platform.createNotebookOnPlatform).toHaveBeenCalledOnce();
  expect(platform.createAutomation).toHaveBeenCalledOnce();
});

test('a bundle that a sign-in interrupts makes nothing for the next account', async () => {
  let answer = (_: object) => {};
  platform.createNotebookOnPlatform.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  renderChat();
  await settled();
  ideas().querySelector<HTMLElement>('article')?.click();
  button(document.querySelector('.modal'), t('ideaBundleStart'))?.click();
  await settled();
  // The account changes while the notebook is still being created. The late answer must not lead
  // on to an automation, which would land in the account of b.
  signInAs('b@example.com');
  noteAccountChange();
  answer({ notebook: { title: 'ولاء' } });
  await settled();
  expect(platform.createAutomation).not.toHaveBeenCalled();
});
