/*
 * Tests the suggestions strip together with the urgent banner, the alert tone and the quiet
 * digest, on a real page with a mocked platform. A test sets an answer, draws the conversation or
 * calls reload, lets the reads settle, and checks the card ids, the banner and the calls. Approval
 * decisions, the approvals screen and a change of account are played through as well, since each
 * of them must bring strip and banner up to date.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../style.css';
import '../chat/approvals/approvals-screen';
import { tellOfApproval } from '../chat/approvals/file-paper';
import { decideRequest } from '../chat/cards/platform-decision';
import { renderChat } from '../chat/conversation-view';
import { readAnew } from '../shell/kit/account/opening-reads';
import { busy } from '../shell/kit/busy';
import { byId } from '../shell/kit/page';
import { showScreen } from '../shell/screens';
import { noteAccountChange } from '../store/account';
import { appendMessage, newConversation } from '../store/conversations';
import { replaceState, state } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { signInAs } from '../testing/account';
import { showPage } from '../testing/page';
import './suggestions-strip';

/**
 * One suggestion of each kind that the tests need: an idea that leads to the chat, a reminder
 * without an action, and an approval that opens the approvals screen.
 */
const IDEA = { id: 'i', kind: 'profession-idea', text: { ar: 'بطاقة ولاء', en: '' }, action: { type: 'chat' } };
const DUE = { id: 'd', kind: 'automation-due', title: 'شرب الماء', time: '09:00' };
const PAPER = { id: 'p', kind: 'approvals-pending', title: 'بريد', action: { type: 'open', target: 'approvals' } };

const platform = {
  fetchProactive: vi.fn(),
  fetchQuietPrefs: vi.fn(),
  notifyQuiet: vi.fn(async () => ({})),
  dismissProactive: vi.fn(async () => ({})),
  decidePlatformApproval: vi.fn(async () => ({})),
  fetchPlatformApprovals: async () => ({ pending: [] }),
  fetchApprovalPrefs: async () => [],
};
/**
 * Stands in for the AudioContext constructor, so its call count tells how often a tone was
 * started.
 */
const tones = vi.fn();
const strip = () => byId('proactiveIdeas');
const banner = () => byId('urgentAlertBanner');
/**
 * The ids of the drawn cards in page order, by which the tests check both selection and grouping.
 */
const cards = () =>
  [...strip().querySelectorAll<HTMLElement>('[data-suggestion]')].map(({ dataset }) => dataset.suggestion);
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
const answer = (...suggestions: object[]) => platform.fetchProactive.mockResolvedValue({ enabled: true, suggestions });

beforeEach(() => {
  // Clears the recorded calls but keeps the answers set by earlier tests, which is why each test
  // sets its own and the quiet settings are put back below.
  vi.clearAllMocks();
  vi.stubGlobal('AudioContext', tones);
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  window.BexaroPlatform = platform as unknown as Window['BexaroPlatform'];
  platform.fetchQuietPrefs.mockResolvedValue({ quietNow: false });
  newConversation();
});

test('ideas stand first, the banner tells of papers, and a decision takes both away', async () => {
  answer(DUE, PAPER, IDEA, { id: 'x', kind: 'unknown' });
  renderChat();
  await settled();
  // The idea moves ahead of the others because its group is drawn first; the rest keep the
  // platform's order, and the unknown kind has no text and is left out.
  expect(cards()).toEqual(['i', 'd', 'p']);
  expect(strip().textContent).toContain('أتمتة مستحقة اليوم: شرب الماء · 09:00');
  expect(banner().textContent).toContain('ورقة موافقة معلقة: بريد');
  await window.BexaroProactive.reload();
  // The reload brought the same paper again, and that must not sound a second time.
  expect(tones).toHaveBeenCalledOnce();

  answer(DUE);
  const decision = { id: 1, action: 'gmail.send', how: 'once', done: 'approvedToast' } as const;
  // The decision's own reload does nothing here, so the strip and the banner have to learn of the
  // change by themselves.
  await decideRequest(busy(renderChat), { ...decision, reload: async () => {}, isWaiting: () => false });
  await settled();
  expect([cards(), banner().hidden]).toEqual([['d'], true]);
  const dismiss = [...strip().querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === 'تجاهل');
  dismiss?.click();
  await settled();
  expect(strip().hidden).toBe(true);
  // The toast for a due automation differs from that for an idea: it says that the reminder itself
  // remains.
  expect(byId('toast').textContent).toContain('والتذكير باقٍ');
});

test('a paper sounds once, also after a new start, and not where the user wants no alert or has just been told', async () => {
  const paper = (id: string) => answer({ ...PAPER, id });
  paper('new');
  await window.BexaroProactive.reload();
  expect(tones).toHaveBeenCalledOnce();
  // Account state is dropped as at a new start while the paper stays the same: the banner comes
  // back, but the count of tones remains 1.
  noteAccountChange();
  await window.BexaroProactive.reload();
  expect([tones.mock.calls.length, banner().hidden]).toEqual([1, false]);

  state.settings.notifyApprovals = false;
  paper('while off');
  renderChat();
  await window.BexaroProactive.reload();
  await settled();
  // With the alert switched off there is neither tone nor banner, yet the paper still has its card
  // in the strip.
  expect([tones.mock.calls.length, banner().hidden, cards()]).toEqual([1, true, ['while off']]);

  state.settings.notifyApprovals = true;
  paper('told of');
  // The user has just been told of this paper by other means, so the banner appears without a
  // tone.
  tellOfApproval();
  await settled();
  expect([tones.mock.calls.length, banner().hidden]).toEqual([1, false]);
});

test('a paper that was decided on another phone leaves the banner once the desk was read', async () => {
  answer(PAPER);
  renderChat();
  await settled();
  expect(banner().hidden).toBe(false);
  answer();
  // Nothing here calls reload: opening the approvals screen has to be enough to make the strip
  // read again.
  showScreen('approvals');
  await settled();
  expect(banner().hidden).toBe(true);
});

test('an app that was left open overnight shows what is proposed today', async () => {
  answer(DUE);
  renderChat();
  await settled();
  answer(IDEA);
  // The subject of the strip has not changed overnight, so a mere draw would ask nothing; this is
  // the call that makes it read.
  readAnew();
  await settled();
  expect(cards()).toEqual(['i']);
});

test('in quiet mode only papers show, and the digest gets the rest once', async () => {
  answer(IDEA, DUE, PAPER);
  platform.fetchQuietPrefs.mockResolvedValue({ quietNow: true });
  renderChat();
  await settled();
  await window.BexaroProactive.reload();
  expect(cards()).toEqual(['p']);
  expect(strip().textContent).toContain('اقتراحان مؤجلان');
  // Two reads with two deferred suggestions each would make four calls; the remembered keys keep
  // it at two.
  expect(platform.notifyQuiet.mock.calls).toHaveLength(2);
});

test('a refusing platform is asked again when the conversation is drawn, and by nothing else', async () => {
  platform.fetchProactive.mockRejectedValue(new Error());
  renderChat();
  await settled();
  // The redraw that follows the failure must not ask again, or a refusing platform would be called
  // in a loop.
  expect(platform.fetchProactive).toHaveBeenCalledOnce();
  answer(DUE);
  renderChat();
  await settled();
  expect(cards()).toEqual(['d']);
});

test('nothing of one account reaches the next, whose own does not wait for it', async () => {
  let late = (_: object) => {};
  platform.fetchProactive.mockReturnValueOnce(
    new Promise((resolve) => {
      // Holds back the first account's answer, so that it can arrive after the second account has
      // its own.
      late = resolve;
    }),
  );
  renderChat();
  signInAs('b@example.com');
  noteAccountChange();
  answer(DUE);
  renderChat();
  await settled();
  // This late paper belongs to the account that has left; it may change neither the cards nor the
  // banner.
  late({ enabled: true, suggestions: [PAPER] });
  await settled();
  expect([cards(), banner().hidden]).toEqual([['d'], true]);
  signInAs('');
  noteAccountChange();
  renderChat();
  expect([strip().hidden, strip().textContent?.trim()]).toEqual([true, '']);
});

test('below messages all of it is one line', async () => {
  answer(IDEA, DUE, PAPER, { ...DUE, id: 'd2' });
  appendMessage(newConversation(), 'user', 'مرحبا');
  renderChat();
  await settled();
  // A check of the real layout, which depends on the stylesheet imported above: four suggestions
  // must still fit into one folded line.
  expect(strip().offsetHeight).toBeLessThan(60);
  // The switched-off state folds in the same way, and its note is found only after the fold is
  // opened; the idea sent along is ignored.
  platform.fetchProactive.mockResolvedValue({ enabled: false, suggestions: [IDEA] });
  await window.BexaroProactive.reload();
  expect(strip().offsetHeight).toBeLessThan(60);
  strip().querySelector<HTMLElement>('.strip-fold')?.click();
  expect(strip().textContent).toContain('اقتراحات بكسارو الاستباقية متوقفة');
});
