import { t } from '../shell/kit/language';

/** How long a message has been waiting. */
export function pendingText(since: number): string {
  return t('msgPendingCount', { s: Math.max(0, Math.floor((Date.now() - since) / 1000)) });
}

let ticker: ReturnType<typeof setInterval> | undefined;

/** Rewrites the waiting times once a second, for as long as a drawn message waits. */
export function startPendingTicker(): void {
  if (ticker || waitingLines().length === 0) return;
  ticker = setInterval(() => {
    updatePendingCountdowns();
    if (waitingLines().length > 0) return;
    clearInterval(ticker);
    ticker = undefined;
  }, 1000);
}

export function updatePendingCountdowns(): void {
  for (const line of waitingLines()) line.textContent = pendingText(Number(line.dataset.waitSince));
}

function waitingLines(): NodeListOf<HTMLElement> {
  return document.querySelectorAll('[data-wait-since]');
}
