import { listedAutomations, thenAutomations } from '../../agent/automations';
import type { HealthHabit } from '../../platform/endpoints/household';
import { makingOnce } from '../../shell/kit/account/lost-answer';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { byAmman, wantedByAmman } from '../../shell/kit/by-amman';
import { choiceField, textField, timeField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { facts } from '../../shell/kit/row-texts';
import { redrawScreen } from '../../shell/screens';
import { oneOf } from '../../util/text';
import { offerToEnd } from './needless-reminders';

const KINDS = { sleep: 'hhKindSleep', health: 'hhKindHealth', other: 'hhKindOther' } as const;
const kindNames = Object.keys(KINDS) as HealthHabit['kind'][];

/** Habits of health and sleep, as the user tells of them, and reminders for those that have a time. */
export const healthHabits = recordCard({
  title: 'hhTitle',
  sub: 'hhSub',
  id: 'hhList',
  source: remoteSource(() => window.BexaroPlatform?.fetchHealthHabits(), redrawScreen),
  list: ({ habits }) => habits,
  row: ({ name, kind, time, note }: HealthHabit) => ({
    title: name,
    details: facts(t(KINDS[oneOf(kind, kindNames, 'other')]), byAmman(time ?? ''), note),
    ...(time && {
      buttons: [
        {
          label: 'hhRemindBtn',
          send: () => remind(time, name),
          returns: null,
          done: 'hhReminded',
          failed: 'hhRemindFailed',
        },
      ],
    }),
  }),
  remove: ({ id }) => window.BexaroPlatform?.deleteHealthHabit(id),
  removed: offerToEndReminder,
  form: {
    fields: {
      name: textField('hhNamePh', { required: true }),
      kind: choiceField(() => kindNames.map((kind) => t(KINDS[kind])).join(' / '), KINDS),
      time: timeField(wantedByAmman('hhTimePh')),
      note: textField('hhNotePh'),
    },
    button: 'hhAddBtn',
    keeps: ['kind', 'time', 'note'],
    save: (habit) => window.BexaroPlatform?.saveHealthHabit({ ...habit, time: habit.time || null }),
  },
  texts: { empty: 'hhEmpty', failed: 'hhFailed', saved: 'saved' },
});

const reminders = makingOnce(listedAutomations);

function remind(time: string, name: string): Promise<unknown> | undefined {
  const send = () => window.BexaroPlatform?.createAutomation('chat_reminder', time, name);
  return thenAutomations(reminders.make(send, { texts: [time, name] }));
}

/** The account knows a habit's reminder by its time and its words alone. */
async function offerToEndReminder({ name, time }: HealthHabit): Promise<void> {
  if (!time) return;
  await offerToEnd({
    among: (daily) => daily.filter((one) => one.time === time && one.note === name),
    told: () => t('hhReminderStays', { name }),
    end: 'hhReminderEnd',
  });
}
