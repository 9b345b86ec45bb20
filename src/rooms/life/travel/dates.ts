import { parseDay } from '../../../util/time';

/** The day in a text that people typed, as YYYY-MM-DD: written like that, or as day/month/year. */
export function trvDateToIso(text: unknown): string | null {
  const typed = String(text ?? '').trim();
  const parts = /^(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(typed);
  const [, day = '', month = '', year = ''] = parts ?? [];
  const iso = parts ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : typed;
  return parseDay(iso) ? iso : null;
}
