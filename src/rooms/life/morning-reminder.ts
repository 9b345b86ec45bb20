import { listedAutomations } from '../../agent/automations';
import { isTextOf } from '../../chat/message-text';
import { byAmman } from '../../shell/kit/by-amman';
import { entryForm } from '../../shell/kit/entry-form';
import { reminderTime } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { offerToEnd } from './needless-reminders';

interface Reminder {
  label?: TextKey;
  /** The time that the field holds at first. */
  start?: string;
  button: TextKey;
  opener?: TextKey;
  /** What the assistant says every morning. */
  note: TextKey;
  saved: TextKey;
  failed: TextKey;
}

/** Makes an automation that reminds in the chat every day at the time that is typed. */
export function morningReminder({
  label = 'dayPlanMorningTimePh',
  start = '',
  button,
  opener = 'morningOpen',
  note,
  saved,
  failed,
}: Reminder) {
  return entryForm(
    {
      fields: { time: reminderTime(label, { wrong: failed }) },
      start: () => ({ time: start }),
      button,
      opener,
      icon: 'alerts',
      keeps: ['time'],
      save: ({ time }) => window.BexaroPlatform?.createAutomation('chat_reminder', time, t(note)),
    },
    {
      texts: { saved, failed },
      source: listedAutomations,
      reload: () => offerToEndEarlier(note),
      redraw: redrawScreen,
    },
  );
}

/** Whoever sets another time wants to be reminded then, and not at both. */
function offerToEndEarlier(note: TextKey): Promise<void> {
  return offerToEnd({
    among: (daily) =>
      daily
        .filter((one) => isTextOf(note, one.note))
        .sort((one, other) => other.createdAt.localeCompare(one.createdAt))
        .slice(1),
    told: (earlier) => t('morningAlsoAt', { times: byAmman(earlier.map(({ time }) => time).join(' · ')) }),
    end: 'morningEndEarlier',
  });
}
