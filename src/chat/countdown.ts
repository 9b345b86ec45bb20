import { t } from '../shell/kit/language';

/** How long a message has been waiting. */
export function pendingText(since: number): string {
  return t('msgPendingCount', { s: Math.max(0, Math.floor((Date.now() - since) / 1000)) });
}

let ticking = false;

/** Rewrites the waiting times once a second, without redrawing the conversation. */
export function startPendingTicker(): void {
  if (ticking) return;
  ticking = true;
  setInterval(updatePendingCountdowns, 1000);
}

export function updatePendingCountdowns(): void {
  for (const line of document.querySelectorAll<HTMLElement>('[data-wait-since]')) {
    line.textContent = pendingText(Number(line.dataset.waitSince));
  }
}
