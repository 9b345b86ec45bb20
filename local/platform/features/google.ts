import type { GoogleAccount, GoogleStatusResponse } from '../../../src/platform/endpoints/connections';
import { type Asked, type Feature, get, post, remove } from '../feature';
import { needed, readFields, trimmed } from '../fields';
import { page } from '../page';
import { table } from '../records';
import { Refusal } from '../refusal';
import type { Route } from '../route';

/** What the user can allow the platform to do with their data there. */
const NEEDS = new Map([
  ['drive.app', 'ملفات Drive التي أنشأها التطبيق · Drive files that the app made'],
  ['calendar.read', 'قراءة التقويم · Read the calendar'],
  ['calendar.write', 'إنشاء المواعيد في التقويم · Add appointments to the calendar'],
  ['gmail.read', 'قراءة البريد · Read mail'],
  ['gmail.write', 'إنشاء مسودات البريد · Write drafts'],
  ['gmail.send', 'إرسال البريد · Send mail'],
  ['sheets.read', 'قراءة جداول Sheets · Read sheets'],
  ['youtube.read', 'قراءة قناة YouTube · Read the YouTube channel'],
]);

const googleAccounts = table<GoogleAccount>('google-accounts');

/** The Google accounts whose data the user lets the platform use. */
export const googleFeatures: Feature[] = [
  get<GoogleStatusResponse>('/api/google/status', ({ mine }) => {
    const accounts = mine(googleAccounts).all();
    const granted = new Set(accounts.flatMap(({ needs }) => needs));
    return { enabled: true, accounts, needs: [...NEEDS.keys()].map((key) => ({ key, available: granted.has(key) })) };
  }),
  post('/api/google/connect', ({ mine, account, body }) => {
    const needs = known(readFields(body, { need: needed(trimmed(200)) }).need);
    const linked =
      mine(googleAccounts).all()[0] ?? mine(googleAccounts).add({ email: account.email, needs: [], lastUsedAt: null });
    linked.needs = [...new Set([...linked.needs, ...needs])];
    return { account: linked };
  }),
  remove('/api/google/accounts/:id', ({ mine, param }) => mine(googleAccounts).remove(param('id'))),
];

/** Where the browser asks the user for their consent, in place of Google's own page. */
export const consentRoute: Route = {
  method: 'GET',
  path: '/api/google/connect',
  handle({ account, query }) {
    const { email } = account();
    const needs = known(query.get('need') ?? '');
    return { page: consentPage(email, needs) };
  },
};

/** Whether the user lets the platform do this. Notes the use. */
export function mayUse({ mine }: Pick<Asked, 'mine'>, need: string): boolean {
  const account = mine(googleAccounts)
    .all()
    .find(({ needs }) => needs.includes(need));
  if (account) account.lastUsedAt = new Date().toISOString();
  return account !== undefined;
}

function known(list: string): string[] {
  const needs = list.split(',').filter((need) => NEEDS.has(need));
  if (!needs.length) throw new Refusal(400, 'لا صلاحية بهذا الاسم', 'There is no permission of this name');
  return needs;
}

function consentPage(email: string, needs: string[]): string {
  const wanted = needs.map((need) => `<li>${NEEDS.get(need)}</li>`).join('');
  const content = `
  <p>تطلب المنصة المحلية من حساب <bdi>${escaped(email)}</bdi>:</p>
  <p lang="en" dir="ltr">The local platform asks this account for:</p>
  <ul>${wanted}</ul>
  <p>لا شيء هنا يصل إلى Google: يظهر بعد الموافقة بريد وتقويم تجريبيان.</p>
  <p lang="en" dir="ltr">Nothing here reaches Google: once you agree, a sample mailbox and calendar show.</p>
  <button type="button">أوافق · Agree</button>`;
  const script = `
    document.querySelector('button').addEventListener('click', async ({ target }) => {
      target.disabled = true;
      const body = JSON.stringify({ need: '${needs.join(',')}' });
      const headers = { 'Content-Type': 'application/json' };
      const { ok } = await fetch('/api/google/connect', { method: 'POST', headers, body });
      target.disabled = ok;
      if (ok) location.replace('/local/return?result=ok');
      else document.querySelector('[role=status]').textContent = 'تعذّر الربط. أعد المحاولة. · Linking failed. Try again.';
    });`;
  return page('موافقة تجريبية · Trial consent', content, script);
}

function escaped(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
}
