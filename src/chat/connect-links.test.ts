/*
 * Holds the reading of connect links to tables of cases: which links count, what is left of the
 * sentence around them, and which permission and host each action carries. Paths without a host
 * are expected on the page's own origin, so the cases hold only while the platform's origin is the
 * one the tests run on. The last table sets a time limit instead of a result.
 */
import { expect, test } from 'vitest';
import { extractConnectActions, isConnectUrl } from './connect-links';

const CALENDAR = '/api/google/connect?need=calendar.read';
const here = (path: string) => `${location.origin}${path}`;

test.each([
  [
    'أحتاج إذنك لقراءة المواعيد من [الربط](/api/google/connect?need=calendar.read).',
    'أحتاج إذنك لقراءة المواعيد.',
    [here(CALENDAR)],
  ],
  [`افتح ${CALENDAR}، ثم عد`, 'افتح، ثم عد', [here(CALENDAR)]],
  [`اربط من هنا أو من ${CALENDAR} !`, 'اربط من هنا!', [here(CALENDAR)]],
  [`${CALENDAR} وأيضاً (${CALENDAR})`, 'وأيضاً ()', [here(CALENDAR)]],
  ['Sign in at https://a.example/oauth/start?x=1.', 'Sign in at.', ['https://a.example/oauth/start?x=1']],
  ['[one][two](https://a.example/connect) left', '[one] left', ['https://a.example/connect']],
  ['انتهى الزمن.  [صفحة](https://a.example/page) /connections و/oauthx', undefined, []],
  ['السعر 5/connect والمسار a/oauth/b', undefined, []],
  ['الرمز "/oauth/x" جاهز', 'الرمز "" جاهز', [here('/oauth/x')]],
])('«%s» shows «%s» and offers %j', (text, shown, links) => {
  const { text: rest, actions } = extractConnectActions(text);
  // An undefined `shown` means that the text must come back untouched, double spaces included,
  // because tidying may happen only when a link was taken.
  expect(rest).toBe(shown ?? text);
  expect(actions.map(({ url }) => url)).toEqual(links);
});

test.each([
  [CALENDAR, 'calendar.read', undefined],
  ['/connect?x=1&NEED=gmail.read%2Cgmail.send#top', 'gmail.read,gmail.send', undefined],
  ['/connect?need=%E0%A4%A', '%E0%A4%A', undefined],
  ['https://evil.example/api/google/connect?need=gmail.read', 'gmail.read', 'evil.example'],
  [`https://${location.hostname}@evil.example/oauth`, '', 'evil.example'],
  [`${location.origin}/oauth/start`, '', undefined],
])('%s asks for «%s» and names %s as its host', (link, need, host) => {
  expect(extractConnectActions(link).actions).toMatchObject([{ need, ...(host && { host }) }]);
  // `toMatchObject` lets extra properties pass, so a host that should be absent needs this check
  // of its own.
  expect(extractConnectActions(link).actions[0]?.host).toBe(host);
});

test.each([
  ['/api/google/connect?need=', true],
  ['authorize', true],
  ['https://a.example/OAuth#x', true],
  ['https://a.example/page?need=x', true],
  ['/connections', false],
  ['/reconnect', false],
])('%s is a connect link: %s', (link, is) => {
  expect(isConnectUrl(link)).toBe(is);
});

test.each([
  ['['],
  ['[a]('],
  ['](/x '],
  ['/connect '],
  ['https://'],
  ['من '],
  ['  '],
  ['.'],
  [' أو من'],
  ['[a](/connect)'],
])('100,000 characters of «%s» are read at once', (part) => {
  const start = performance.now();
  // The part repeats to about 100,000 characters, 11,111 times for the nine of «/connect ». A
  // pattern that starts over at each of them would take quadratic time and miss the limit.
  extractConnectActions(`${part.repeat(100_000 / part.length)} /connect س`);
  expect(performance.now() - start).toBeLessThan(2000);
});
