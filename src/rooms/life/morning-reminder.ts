import { listedAutomations } from '../../agent/automations';
import { entryForm } from '../../shell/kit/entry-form';
import { reminderTime } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { redrawScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';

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
    { texts: { saved, failed }, source: listedAutomations, redraw: redrawScreen },
  );
}
