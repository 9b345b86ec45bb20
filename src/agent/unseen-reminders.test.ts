/*
 * Checks how the toast tells of unseen reminders when they are too long for one toast, and when
 * the same one has piled up over days. Fake timers drive both tests, because tellOfUnseen looks
 * again by a timer of 1000 ms.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { useLang } from '../shell/kit/language';
import { appendMessage, newConversation } from '../store/conversations';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { tellOfUnseen } from './unseen-reminders';

afterEach(() => {
  vi.useRealTimers();
});

test('a toast that is closed has told only of what it held, and the other reminders come after it', () => {
  vi.useFakeTimers();
  showPage();
  replaceState(blankState());
  const conversation = newConversation();
  // In short form they have 9, 95 and 64 characters, and a toast holds 120. Newest first, 64 + 3 +
  // 95 is already 162, so the third stands alone; the next toast holds 95 + 3 + 9 = 107.
  const notes = ['موعد ليان', `نتائج ${'التحاليل '.repeat(10)}`, `دواء ${'الضغط '.repeat(10)}`].map((note) =>
    note.trim(),
  );
  for (const note of notes) {
    appendMessage(conversation, 'bexaro', note, { unseen: true });
    vi.advanceTimersByTime(1000);
  }
  const told: unknown[] = [];
  tellOfUnseen();
  for (let toast = shown(); toast; toast = shown()) {
    told.push(toast.querySelector('span')?.textContent);
    toast.querySelector<HTMLElement>('[aria-label]')?.click();
    // Closing marks as seen what the toast held, and the next look brings up the rest.
    vi.advanceTimersByTime(1000);
  }
  const [first, second, third] = notes;
  expect(told).toEqual([`تذكير: «${third}»`, `تذكير: «${second} · ${first}»`]);
});

test('a daily reminder that was not seen for days is told of once, and closed once', () => {
  vi.useFakeTimers({ now: new Date('2027-01-02T09:00:00Z') });
  showPage();
  replaceState(blankState());
  const conversation = newConversation();
  // The texts are equal, so only the newest is told of, and closing it marks all three. It is from
  // the current day in Amman, which is why no date follows the text.
  for (const day of ['2026-12-30', '2026-12-31', '2027-01-02'])
    Object.assign(appendMessage(conversation, 'bexaro', 'Chat reminder: دواء الضغط', { unseen: true }), {
      createdAt: `${day}T06:00:00.000Z`,
    });
  useLang('en');
  tellOfUnseen();
  // Another phone of the account has switched the language.
  useLang('ar');
  vi.advanceTimersByTime(1000);
  expect(shown()?.querySelector('span')?.textContent).toBe('تذكير: «دواء الضغط»');
  shown()?.querySelector<HTMLElement>('[aria-label]')?.click();
  vi.advanceTimersByTime(2000);
  expect(shown()).toBeNull();
  expect(conversation.messages.some(({ unseen }) => unseen)).toBe(false);
});

const shown = () => document.querySelector('#toast.show');
