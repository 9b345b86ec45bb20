import { requestSend } from '../../../chat/composer';
import type { AttendanceProfessionAnalysis } from '../../../platform/endpoints/attendance';
import { pullProfile } from '../../../shell/account-fields/account-fields';
import { replaceProfessions } from '../../../shell/account-fields/profile';
import { KnownFailure } from '../../../shell/kit/account/act';
import { soundReply } from '../../../shell/kit/account/remote-source';
import { cardSection } from '../../../shell/kit/card-section';
import { confirmDialog } from '../../../shell/kit/dialogs';
import { entryForm } from '../../../shell/kit/entry-form';
import { findings } from '../../../shell/kit/findings';
import { textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { emptyNote } from '../../../shell/kit/rows';
import { showScreen } from '../../../shell/screens';
import { accountMark } from '../../../store/account';
import { localProfessions } from '../../../store/professions';
import { recordsOf } from '../../../util/record';
import { compliance, count, figureLine, line } from './figures';
import type { RegisterSource } from './register';

/** What a profession asks of its people, and two questions about it that the assistant answers in the conversation. */
export function professionAnalysis({ redraw }: RegisterSource) {
  const analysis = findings(redraw);
  const surroundings = { texts: { failed: 'attFailed' }, redraw } as const;
  const professionForm = entryForm(
    {
      fields: { profession: textField('attProfPh', { required: true, wrong: 'attProfEmpty', maxLength: 120 }) },
      keeps: ['profession'],
      button: 'attProfBtn',
      icon: 'profession',
      save: ({ profession }) => analysis.find(() => read(profession)),
      more: [{ button: 'attProfCompBtn', save: ({ profession }) => askAboutCompetitors(profession) }],
    },
    surroundings,
  );
  const regionForm = entryForm(
    {
      fields: { region: textField('regionNamePh', { required: true, wrong: 'regionEmpty', maxLength: 80 }) },
      keeps: ['region'],
      button: 'regionSectionBtn',
      icon: 'place',
      save: ({ region }) => askAboutRegion(region, professionForm.typed('profession')),
    },
    surroundings,
  );
  return {
    forget: analysis.forget,
    view: () => cardSection({ title: 'attProfTitle' }, [professionForm.view(), regionForm.view(), analysis.view()]),
  };
}

async function read(profession: string) {
  const analysis = (await soundReply(window.BexaroPlatform?.fetchAttendanceProfession(profession)))?.analysis;
  return analysis ? () => result(analysis) : null;
}

function result({ matchedCatalog, prompts, employees, note }: AttendanceProfessionAnalysis) {
  const colleagues = recordsOf(employees);
  return [
    matchedCatalog === true ? [] : emptyNote(t('attProfNoCatalog')),
    recordsOf(prompts).map(({ ar }) => line(mixedText(ar ?? ''))),
    colleagues.length
      ? colleagues.map((one) =>
          figureLine(
            one.employee?.name,
            count('attPresentLine', one.presentDays),
            count('attAbsentLine', one.absentDays),
            compliance(one.compliance),
          ),
        )
      : emptyNote(t('attProfEmpty')),
    line(mixedText(note ?? '')),
  ];
}

async function askAboutCompetitors(profession: string): Promise<void> {
  const sameAccount = accountMark();
  if ((await becomeProfession(profession)) && sameAccount()) askInConversation('حلّل منافسي مهنتي');
}

async function askAboutRegion(region: string, profession: string): Promise<void> {
  const sameAccount = accountMark();
  if (profession) await becomeProfession(profession);
  if (sameAccount()) askInConversation(`خصوصية منطقتي: ${region}`);
}

/** The assistant goes by the account's profession. One that the user has already is only replaced after a yes. */
async function becomeProfession(profession: string): Promise<boolean> {
  const sameAccount = accountMark();
  if (!(await pullProfile())) throw new KnownFailure('attFailed');
  const known = localProfessions();
  if (known[0] === profession) return true;
  const question = t('attProfReplaceBody', { known: known.join('، '), profession });
  const isMeant = !known.length || (await confirmDialog(t('attProfReplaceTitle'), question, t('attProfReplaceOk')));
  if (!isMeant || !sameAccount()) return false;
  await replaceProfessions(profession);
  return true;
}

function askInConversation(text: string): void {
  showScreen('home');
  void requestSend(text);
}
