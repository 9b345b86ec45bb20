import type { HabitPlan } from '../../platform/endpoints/daily-life';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { textField } from '../../shell/kit/form-fields';
import { textsField } from '../../shell/kit/held-fields';
import { t } from '../../shell/kit/language';
import { recordCard } from '../../shell/kit/record-card';
import { wholeText } from '../../shell/kit/whole-text';
import { redrawScreen } from '../../shell/screens';
import { textsOf } from '../../util/text';
import { ammanDay } from '../../util/time';

/** How the user means to give up a habit, in their own words, and the days that have passed without it. */
export const quittingPlans = recordCard({
  title: 'habitTitle',
  sub: 'habitSub',
  id: 'habitsList',
  source: remoteSource(() => window.BexaroPlatform?.fetchHabits(), redrawScreen),
  list: ({ habits }) => habits,
  row: ({ id, habit, reasons, steps, checkinDays }: HabitPlan) => ({
    title: habit,
    details: `${t('habitProgressLabel')}: ${checkinDays ?? 0}`,
    ...wholeText(
      habit,
      entries(reasons, () => '•'),
      entries(steps, (place) => `${place + 1}.`),
    ),
    buttons: [
      {
        label: 'habitCheckinBtn',
        send: () => window.BexaroPlatform?.checkinHabit(id, { day: ammanDay() }),
        returns: 'habit',
      },
    ],
  }),
  remove: ({ id }) => window.BexaroPlatform?.saveHabit({ action: 'delete', id }),
  form: {
    fields: {
      habit: textField('habitNamePh', { required: true, wrong: 'habitNeedName' }),
      reasons: textsField('habitReasonPh', 'habitAddReasonBtn'),
      steps: textsField('habitStepPh', 'habitAddStepBtn'),
    },
    hint: 'habitNoMedical',
    button: 'habitSaveBtn',
    opener: 'habitOpen',
    save: (plan) => window.BexaroPlatform?.saveHabit(plan),
  },
  texts: { empty: 'habitEmpty', saved: 'habitSaved', failed: 'habitSaveFailed', loadFailed: 'habitLoadFailed' },
});

function entries(texts: unknown, mark: (place: number) => string): string {
  return textsOf(texts)
    .map((text, place) => `${mark(place)} ${text}`)
    .join('\n');
}
