/*
 * Drives the published centre through the real screen, with a platform whose requests stay open
 * until a test answers them by name. That makes the order of replies part of each case: a test can
 * let an old answer arrive late, change the account in between, or click twice before anything
 * came back. Most helpers lean on one sequence, in which `me` is answered first because the other
 * readings wait for the session.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import '../../shell/hosts/hosted-views';
import { readAgain } from '../../shell/kit/account/opening-reads';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { showPage } from '../../testing/page';
import { settled } from '../../testing/settled';
import { answer, asked, slowPlatform } from '../../testing/slow-platform';
import { MINUTE_MS } from '../../util/time';
import { published as centre } from './index';

/**
 * Nine digits, a colon and 5 × 7 = 35 characters, `_` and `-` among them: a form the token check
 * lets through.
 */
const TOKEN = `123456789:${'Ab_-5'.repeat(7)}`;
const GRANTED = {
  accounts: [{ id: 7, email: 'a@example.com', needs: ['drive.app'], lastUsedAt: null }],
  needs: [{ key: 'drive.app', available: true }],
};
const NOT_GRANTED = { accounts: [], needs: [{ key: 'drive.app', available: false }] };
/**
 * An error with a status, as a failed request gives it. In these tests 0 stands for no answer at
 * all, 401 for a refused sign-in.
 */
const refused = (words: string, status: number) => Object.assign(new Error(words), { status });

// The account change also clears what modules hold between tests, such as the time of the last
// refresh and the last test results.
beforeEach(async () => {
  showPage();
  localStorage.clear();
  replaceState(blankState());
  changeAccount('a@example.com');
  slowPlatform();
});

function changeAccount(email: string): void {
  signInAs(email);
  noteAccountChange();
}

/**
 * The cast hides that an unknown id finds nothing.
 */
const service = (id: string) => centre.SERVICES.find((one) => one.id === id) as (typeof centre.SERVICES)[number];
const status = (id: string) => centre.serviceState(service(id)).status;
const screen = () => byId('screen-integrations');
/**
 * Compares the whole trimmed label in the current language. In spite of the cast, a missing button
 * comes out as undefined, and the checks on which buttons are offered count on that.
 */
const button = (text: TextKey) =>
  [...screen().querySelectorAll('button')].find((one) => one.textContent?.trim() === t(text)) as HTMLElement;

/** Answers what one refresh asks. */
async function answerAll(replies: { google?: unknown; telegram?: boolean } = {}): Promise<void> {
  const { google = GRANTED, telegram = false } = replies;
  // Has to come first: no source is asked before the session is known, so the answers below would
  // have no request to meet.
  await answer('me', { user: { role: 'user' } });
  await answer('googleStatus', google);
  await answer('listConnections', { providers: [{ provider: 'telegram', label: 'Telegram', connected: telegram }] });
  await answer('authConfig', {});
  await answer('fetchSocialLinks', { links: [] });
  await answer('fetchLinkedProviders', []);
}

/**
 * Showing the screen starts the reading by itself, so a test that opens a service begins with
 * Google granted and Telegram not connected.
 */
async function open(id: string): Promise<void> {
  showScreen('integrations');
  await settled();
  await answerAll();
  screen().querySelector<HTMLElement>(`[data-service=${id}] button`)?.click();
}

test('a lost connection is not told as a missing sign-in, a refusal is', async () => {
  let refreshing = centre.refresh();
  // Without an answer `signedIn` stays null and no source is asked, which is why the refresh ends
  // with nothing more to answer.
  await answer('me', refused('المنصة في وضع السكون', 0));
  await refreshing;
  expect(centre.getState()).toMatchObject({ signedIn: null, signInError: 'المنصة في وضع السكون' });
  expect([status('drive'), status('github')]).toEqual(['unknown', 'waiting-platform']);
  refreshing = centre.refresh();
  await answer('me', refused('انتهت الجلسة', 401));
  // A guest is told only how to sign in, so this is the single source asked after a 401.
  await answer('authConfig', { github: true });
  await refreshing;
  expect(status('github')).toBe('not-signed-in');
});

test('who comes back before the network reads what was known', async () => {
  await open('drive');
  // Only the date is faked; timers and promises run on as usual, so the answers below still
  // arrive.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * MINUTE_MS });
  readAgain();
  vi.useRealTimers();
  // On coming back, a failure without an answer is thrown on instead of being stored as the
  // source's answer, so the earlier grant stays readable.
  await answer('googleStatus', refused('المنصة في وضع السكون', 0));
  expect(status('drive')).toBe('connected');
});

test('an older answer never shows a service as connected again, whoever waits', async () => {
  const first = centre.refresh();
  await answer('me', { user: { role: 'user' } });
  const second = centre.refresh();
  // This answers the request of the first refresh. The second has already started a newer load, so
  // the reply is dropped and the status stays unknown.
  await answer('googleStatus', GRANTED);
  expect(status('drive')).toBe('unknown');
  for (const name of ['listConnections', 'authConfig', 'fetchSocialLinks', 'fetchLinkedProviders'])
    await answer(name, {});
  await answerAll({ google: NOT_GRANTED });
  await Promise.all([first, second]);
  expect(status('drive')).toBe('not-connected');

  // The test starts under one account and is answered under another: the caller still gets its
  // result, but the reply is not taken into the shared state.
  const late = centre.testConnection(service('drive'));
  changeAccount('b@example.com');
  await answer('googleStatus', GRANTED);
  await late;
  expect(status('drive')).toBe('unknown');
});

test('a service is disconnected once, and what failed is told, logged and tried again', async () => {
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  await open('drive');
  button('intDisconnect').click();
  // The second click comes while the first request is open and must not send another. `asked`
  // lists what is still unanswered.
  button('intDisconnect').click();
  expect(asked.map(({ name, sent }) => [name, ...sent])).toEqual([['googleUnlink', 7]]);
  // A refusal is certain, so the state is not read anew to see whether the change was made after
  // all; it is logged and shown at once.
  await answer('googleUnlink', refused('غير متاح الآن', 409));
  expect(screen().querySelector('[role=status]')?.textContent).toContain('غير متاح الآن');
  expect(centre.getLog('drive')).toMatchObject([{ action: 'disconnect', message: 'غير متاح الآن' }]);
  button('intDisconnect').click();
  await answer('googleUnlink', {});
  // Only a disconnection that went through is followed by a full refresh, which has to be answered
  // before the toast appears.
  await answerAll({ google: NOT_GRANTED });
  await vi.waitFor(() => expect(byId('toast').textContent).toContain(t('intDisconnected')));
  expect(button('intConnect')).toBeDefined();
});

test('the question before a disconnection names what else the account at Google serves', async () => {
  // Saying no keeps the request from being sent; only the wording of the question matters here.
  const ask = vi.spyOn(window, 'confirm').mockReturnValue(false);
  const needs = ['drive.app', 'calendar.read', 'gmail.read'];
  const account = { email: 'a@example.com', lastUsedAt: null };
  await open('drive');
  void centre.refresh();
  await answerAll({
    google: {
      accounts: [
        { ...account, id: 7, needs: needs.slice(0, 2) },
        { ...account, id: 8, needs: needs.slice(2) },
      ],
      needs: needs.map((key) => ({ key, available: true })),
    },
  });
  button('intDisconnect').click();
  const also = t('intDisconnectAlso', { names: 'Google Calendar' });
  expect(ask).toHaveBeenCalledWith(`${t('intDisconnectConfirm')}\n${also}`);
});

// Reading alone leaves sending open to be granted and can be disconnected; sending alone shows as
// connected, yet the service still offers the first consent.
test.each([
  ['gmail.read', 'intNotConnected', ['intGrantSend', 'intDisconnect']],
  ['gmail.send', 'intConnected', ['intConnect']],
] as const)('who allowed %s alone reads so, and can allow the rest', async (key, sending, offered) => {
  await open('gmail');
  void centre.refresh();
  await answerAll({ google: { accounts: [{ id: 7, needs: [key] }], needs: [{ key, available: true }] } });
  expect(screen().textContent?.replace(/\s+/g, ' ')).toContain(`${t('intSendPerm')} ${t(sending)}`);
  const consents = ['intConnect', 'intGrantSend', 'intDisconnect'] as const;
  // Keeps the keys whose button is on the page, in the order of `consents`.
  expect(consents.filter(button)).toEqual(offered);
});

test('what leads to the next look at a service ends with that', async () => {
  await open('drive');
  void centre.refresh();
  await answerAll({ google: NOT_GRANTED });
  button('intConnect').click();
  expect(screen().textContent).toContain(t('intConnectGoogleNote'));
  // Asks everything anew; the note on how to connect belonged to the state before and must go with
  // it.
  button('intRecheck').click();
  await answerAll();
  expect(status('drive')).toBe('connected');
  expect(screen().textContent).not.toContain(t('intConnectGoogleNote'));
});

test('a bot’s token is in the request and nowhere else, also when the refusal repeats it', async () => {
  const written = vi.spyOn(console, 'error');
  await open('telegram');
  byId('tgStart').click();
  await answer('createConnectTask', { task: { id: 3 } });
  const type = (token: string) => {
    (byId('tgToken') as HTMLInputElement).value = token;
    (byId('tgChat') as HTMLInputElement).value = ' ';
    byId('tgSave').click();
  };
  // Turned down on the device: no request leaves, and the reason appears on the screen.
  type('12345:short');
  expect(asked).toEqual([]);
  expect(screen().textContent).toContain(t('intBotTokenInvalid'));
  // The spaces around the token are cut, and a chat of blanks alone is left out of the request.
  type(` ${TOKEN} `);
  expect(await answer('saveConnectionViaTask', refused(`الرمز ${TOKEN} مرفوض`, 400))).toEqual([
    3,
    'telegram',
    { botToken: TOKEN },
  ]);
  await vi.waitFor(() => expect(screen().textContent).toContain('مرفوض'));
  // Values typed into fields are not part of `innerHTML`, so they are gathered separately.
  const fields = [...screen().querySelectorAll('input')].map(({ value }) => value);
  const traces = [JSON.stringify(localStorage), document.body.innerHTML, ...fields, JSON.stringify(written.mock.calls)];
  // Looks for the token without its first 12 characters, so a copy shortened at the front would be
  // found as well.
  expect(traces.join()).not.toContain(TOKEN.slice(12));

  (byId('tgToken') as HTMLInputElement).value = TOKEN;
  // The account change redraws the centre, which removes the field with the typed token, and the
  // connect task is gone too, so saving is rejected.
  changeAccount('b@example.com');
  expect(document.getElementById('tgToken')).toBeNull();
  await expect(centre.saveTelegramConnection(TOKEN)).rejects.toThrow(t('intConnectTaskMissing'));
});

test.each([
  ['user', false, 0],
  ['owner', false, 1],
  ['owner', true, 0],
])(
  'a linked interface for the platform’s %s, who looks as a user does: %s, has switches: %i',
  async (role, looksAsUser, switches) => {
    state.settings.adminPreviewAsUser = looksAsUser;
    showScreen('integrations');
    await settled();
    await answer('me', { user: { role } });
    await answer('fetchLinkedProviders', [
      { id: 'groq', label: 'Groq', free: '', hint: 'x7Qz', enabled: true, state: 'ready' },
    ]);
    const found = [...screen().querySelectorAll<HTMLElement>('[data-provider=groq] button')];
    expect(found).toHaveLength(switches);
    // Clicks each switch twice in a row; one request per switch may come of it, turning off what
    // was enabled.
    for (const one of [...found, ...found]) one.click();
    const sent = asked.filter(({ name }) => name === 'setLinkedProviderEnabled').map((request) => request.sent);
    expect(sent).toEqual(found.map(() => ['groq', false]));
  },
);

test('the log keeps twenty failures of each service, and everybody reads their own', () => {
  centre.logError('notion', 'test', 'الأقدم');
  for (let n = 0; n < 20; n++) centre.logError('gmail', 'test', `${n}`);
  centre.logError('gmail', 'test', 'الأحدث');
  const messages = centre.getLog('gmail').map(({ message }) => message);
  // Gmail gets 20 + 1 = 21 entries: the newest stands first, "0" falls out and "1" is last. The
  // older entry of the other service is not pushed out by them.
  expect([messages.length, messages[0], messages[19]]).toEqual([20, 'الأحدث', '1']);
  const stored = JSON.parse(localStorage.getItem('bexaro.vorla.integrations.v1') ?? '');
  expect([stored.notion.length, stored.gmail[0].message]).toEqual([1, 'الأحدث']);
  changeAccount('b@example.com');
  expect(centre.getLog('notion')).toEqual([]);
});
