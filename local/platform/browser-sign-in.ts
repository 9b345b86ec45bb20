import { randomBytes } from 'node:crypto';
import type { Provider } from '../../src/platform/browser-sign-in';
import type { Account, Accounts } from './accounts';
import { readFields, text } from './fields';
import { page } from './page';
import { Refusal } from './refusal';
import type { Reply, Route } from './route';

const PROVIDERS = new Map<Provider, string>([
  ['google', 'Google'],
  ['facebook', 'Facebook'],
  ['github', 'GitHub'],
]);
const CODE_MS = 5 * 60_000;

/** Who has an account at each of the pretended providers. They are strangers to all who registered by e-mail. */
const PEOPLE = new Map([
  ['layla', 'ليلى · Layla'],
  ['omar', 'عمر · Omar'],
]);

/** What else can come of a sign-in there, by the link with which the browser then comes back. */
const OTHER_ENDS = new Map([
  ['error=denied', 'لا أوافق · Decline'],
  ['error=state', 'فشل لدى المزود · Fail'],
  ['result=totp_required', 'حساب بخطوتين · An account with two-step sign-in'],
]);

/**
 * Signing in through the browser: a page in the provider's place asks who it is, and the browser comes back to the app
 * with a code that opens a session, once.
 */
export function browserSignInRoutes(accounts: Accounts, signedIn: (account: Account) => Reply): Route[] {
  const codes = new Map<string, { account: Account; expiresAt: number }>();

  async function linkBack(provider: Provider, choice: string): Promise<string> {
    if (OTHER_ENDS.has(choice)) return `/local/return?${choice}`;
    const name = PEOPLE.get(choice);
    if (!name) throw new Refusal(400, 'لا أحد بهذا الاسم', 'There is nobody of this name');
    const account = await accounts.ofProvider(provider, { email: `${choice}.${provider}@example.com`, name });
    const code = randomBytes(24).toString('base64url');
    codes.set(code, { account, expiresAt: Date.now() + CODE_MS });
    return `/local/return?result=ok&code=${code}`;
  }

  const providerRoutes = [...PROVIDERS].flatMap(([provider, name]): Route[] => [
    { method: 'GET', path: `/api/auth/${provider}`, handle: () => ({ page: consentPage(name) }) },
    {
      method: 'POST',
      path: `/api/auth/${provider}`,
      async handle({ body }) {
        const { choice } = readFields(body, { choice: text(40) });
        return { body: { ok: true, back: await linkBack(provider, choice) } };
      },
    },
  ]);

  return [
    ...providerRoutes,
    {
      method: 'GET',
      path: '/api/auth/config',
      handle: () => ({ body: { appName: 'Bexaro', google: true, facebook: true, github: true } }),
    },
    {
      method: 'POST',
      path: '/api/auth/mobile-exchange',
      handle({ body }) {
        const { code } = readFields(body, { code: text(100) });
        const found = codes.get(code);
        codes.delete(code);
        if (!found || found.expiresAt < Date.now())
          throw new Refusal(
            401,
            'رمز الدخول غير صالح أو انتهت صلاحيته',
            'The sign-in code is not valid, or has expired',
          );
        return signedIn(found.account);
      },
    },
  ];
}

function consentPage(provider: string): string {
  const choices = [...PEOPLE, ...OTHER_ENDS].map(([choice, label]) => `<button value="${choice}">${label}</button>`);
  const content = `<p>هذه الصفحة تقف مكان ${provider} على جهازك. من يدخل إلى بكسارو؟</p>
  <p lang="en" dir="ltr">This page stands in for ${provider}. Who signs in?</p>
  ${choices.join('')}`;
  return page(
    `دخول تجريبي · ${provider}`,
    content,
    `
    addEventListener('click', async ({ target }) => {
      if (!target.value) return;
      const headers = { 'Content-Type': 'application/json' };
      const answer = await fetch(location.pathname, { method: 'POST', headers, body: JSON.stringify({ choice: target.value }) });
      const { back, error } = await answer.json();
      if (back) location.replace(back);
      else document.querySelector('[role=status]').textContent = error;
    });`,
  );
}
