import { t } from '../../shell/kit/language';

interface Countdown {
  expired: boolean;
  days: number;
  hours: number;
  minutes: number;
  seconds: number;
}

/** How long there is until a deadline; null where there is none that can be read. */
export function newsCountdown(deadlineAt: unknown, nowMs?: number): Countdown | null {
  const deadline = typeof deadlineAt === 'string' ? Date.parse(deadlineAt) : Number.NaN;
  if (Number.isNaN(deadline)) return null;
  const now = Number.isFinite(nowMs) ? Number(nowMs) : Date.now();
  const left = Math.max(0, Math.floor((deadline - now) / 1000));
  return {
    expired: deadline <= now,
    days: Math.floor(left / 86_400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
  };
}

export function newsCountdownText(deadlineAt: unknown, nowMs?: number): string {
  const left = newsCountdown(deadlineAt, nowMs);
  if (!left) return '';
  if (left.expired) return t('newsExpired');
  const { days, hours, minutes, seconds } = left;
  const isWithinAnHour = !days && !hours;
  return [
    days && t('newsLeftDays', { n: days }),
    hours && t('newsLeftHours', { n: hours }),
    (minutes || isWithinAnHour) && t('newsLeftMinutes', { n: minutes }),
    isWithinAnHour && !minutes && t('newsLeftSeconds', { n: seconds }),
  ]
    .filter(Boolean)
    .join(' ');
}
