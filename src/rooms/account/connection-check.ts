/*
 * Checks on a tap how far the connection reaches: the phone's network, then the platform's health,
 * then the signed-in user. Findings are published step by step, so the line on screen grows while
 * the later answers are awaited. A newer tap, a call of `forget` or a change of account keeps a
 * running check from showing anything more.
 */
import { html, type TemplateResult } from 'lit-html';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { redrawScreen } from '../../shell/screens';
import { accountMark, onAccountChange } from '../../store/account';
import { latest } from '../../util/async';

interface Findings {
  online: boolean;
  platform?: 'platformWaking' | 'platformAvailable' | 'platformUnavailable';
  /** The role that the platform gives the user; null for nobody. */
  role?: string | null;
}

let findings: Findings | undefined;
const request = latest();
onAccountChange(forget);

/** Whether the phone, the platform and the sign-in can be reached, each asked for real. */
export const connectionCheck = {
  forget,
  view: (): TemplateResult => html`
    <p id="connectionStatus" class="meta" role="status">${findings ? ownSentence(sentence(findings)) : ''}</p>
    <button id="checkConnection" class="btn wide" @click=${check}>${t('checkConnection')}</button>`,
};

function forget(): void {
  // Starting a new request without using it makes a running check outdated, so it can't bring back
  // what is cleared here.
  request();
  findings = undefined;
}

/** Each tap checks anew, and the last one's findings are shown. */
async function check(): Promise<void> {
  const isNewest = request();
  const sameAccount = accountMark();
  // Collects the findings of all steps; `show` adds to it, so earlier ones stay in the line.
  const found: Findings = { online: navigator.onLine };
  const show = (news: Partial<Findings>) => {
    if (!isNewest() || !sameAccount()) return;
    findings = Object.assign(found, news);
    redrawScreen();
  };
  const platform = window.BexaroPlatform;
  // Without a platform the empty addition still publishes whether the phone is online, and the
  // check ends there.
  show(platform ? { platform: 'platformWaking' } : {});
  if (!platform) return;
  const { reachable } = await platform.health();
  if (!reachable) {
    show({ platform: 'platformUnavailable' });
    return;
  }
  show({ platform: 'platformAvailable' });
  // A failed call and a reply without a role both become null, which reads as not signed in.
  const reply = await platform.me().catch(() => null);
  show({ role: reply?.user?.role || null });
}

function sentence({ online, platform, role }: Findings): string {
  if (platform === 'platformWaking') return t(platform);
  const line = [`${t('platformStatus')}: ${t(online ? 'online' : 'offline')}`];
  if (platform) line.push(t(platform));
  // Undefined means that the question has not been answered yet, so nothing is said; null means
  // nobody is signed in.
  if (role !== undefined) line.push(role ? `${t('loginSuccess')} (${role})` : t('notLoggedIn'));
  return line.join(' · ');
}
