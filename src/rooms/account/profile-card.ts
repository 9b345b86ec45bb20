import { html, nothing } from 'lit-html';
import { pullProfile } from '../../shell/account-fields/account-fields';
import { type ProfileEdit, saveProfile } from '../../shell/account-fields/profile';
import { KnownFailure } from '../../shell/kit/account/act';
import { busy, busyButton } from '../../shell/kit/busy';
import { safeErrMsg } from '../../shell/kit/failure-text';
import { type Field, field, refuseAloud, refuseNothing } from '../../shell/kit/field';
import { t, type Wording, worded } from '../../shell/kit/language';
import { listRow } from '../../shell/kit/rows';
import { failToast, toastSaved } from '../../shell/kit/toast';
import { redrawScreen } from '../../shell/screens';
import { validateProfileName, validBirthDate } from '../../shell/sign-in/field-rules';
import type { TextKey } from '../../shell/strings';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { cleanProfessionList, keepProfessions, localProfessions } from '../../store/professions';
import { isGuest, shownRole } from '../../store/roles';
import { howYouWork } from './how-you-work';
import { professionRows, wrongProfession } from './profession-rows';
import { professionStudy } from './profession-study';
import { HALF_HOURS, parseWorkHoursText, workHoursLabel, workHoursText } from './work-hours';

type Name = 'name' | 'birthDate' | 'isStudent' | 'workStart' | 'workEnd';

const STUDENT: Record<string, boolean> = { yes: true, no: false };

/** What somebody has changed and not saved. Everything else shows the state, whoever changes that. */
let typed: Partial<Record<Name, string>> = {};
let professions: { before: string[]; lines: string[] } | undefined;
/** The line below the fields. */
let status: (() => string) | undefined;
const saving = busy(redrawScreen);
onAccountChange(forget);

export const profileCard = {
  /** At each opening. What was typed before and not saved is gone, or it would pass for saved; what is being saved stays. */
  async load(): Promise<void> {
    if (!saving.isRunning()) forget();
    if (isGuest()) return;
    const isKnown = state.userName !== '' && state.userEmail !== '';
    if (!isKnown) status = () => t('accountLoading');
    const sameAccount = accountMark();
    const worked = await pullProfile();
    if (isKnown || !sameAccount()) return;
    status = worked ? undefined : () => t('accountSavedLocal');
    redrawScreen();
  },

  view: () => html`<form id="profileForm" class="card form" novalidate @input=${noteField} @submit=${submit}>
    ${field({ ...fieldOf('name'), label: t('yourName'), autocomplete: 'name', hint: t('accNameHint') })}
    ${professionRows(professions?.lines ?? localProfessions(), (lines) => {
      professions = { before: professions?.before ?? localProfessions(), lines };
      redrawScreen();
    })}
    ${isGuest() ? nothing : details()}
    ${listRow({ title: t('email'), details: [state.userEmail || '—', t('accountEmailNote')] })}
    ${listRow({ title: t('account'), details: t(roleText()) })}
    ${isGuest() ? html`<p class="meta">${t('accountGuestNote')}</p>` : nothing}
    <p id="accStatus" class="meta" role="status">${status?.() ?? nothing}</p>
    ${busyButton(saving, { id: 'accSave', label: t('save'), busyLabel: t('save') })}
  </form>`,
};

function forget(): void {
  typed = {};
  professions = undefined;
  status = undefined;
}

function details() {
  const hours = [{ value: '', label: t('profileWorkHoursUnset') }, ...HALF_HOURS.map(hourChoice)];
  const hour = (name: Name, label: TextKey) => field({ ...choiceOf(name, hours), label: t(label), lang: 'ar' });
  return html`
    ${field({ ...fieldOf('birthDate'), type: 'date', label: t('profileBirthDate'), hint: t('profileBirthDateHint') })}
    ${field({
      ...choiceOf('isStudent', [
        { value: '', label: t('profileStudentUnset') },
        { value: 'yes', label: t('profileStudentYes') },
        { value: 'no', label: t('profileStudentNo') },
      ]),
      label: t('profileIsStudent'),
    })}
    <div class="field" role="group" aria-labelledby="workHoursLabel">
      <span id="workHoursLabel" class="label">${t('profileWorkHours')}</span>
      <div class="pair">${hour('workStart', 'profileWorkHoursStart')}${hour('workEnd', 'profileWorkHoursEnd')}</div>
      <p class="meta">${t('profileWorkHoursHint')}</p>
    </div>`;
}

function hourChoice(value: string) {
  return { value, label: workHoursLabel(value) };
}

/** A text field that somebody is changing is left to them, also while half a date stands in it. */
function fieldOf(name: Name): Pick<Field, 'id' | 'name' | 'shown'> {
  return { id: `acc-${name}`, name, shown: typed[name] === undefined ? stored(name) : undefined };
}

function choiceOf(name: Name, options: Field['options']) {
  return { id: `acc-${name}`, name, shown: nowIn(name), options };
}

function nowIn(name: Name): string {
  return typed[name] ?? stored(name);
}

function stored(name: Name): string {
  const hours = () => parseWorkHoursText(state.workHours);
  const values: Record<Name, () => string> = {
    name: () => state.userName,
    birthDate: () => state.birthDate,
    isStudent: () => Object.keys(STUDENT).find((answer) => STUDENT[answer] === state.isStudent) ?? '',
    workStart: () => hours()?.start ?? '',
    workEnd: () => hours()?.end ?? '',
  };
  return values[name]();
}

function noteField({ target }: Event): void {
  const { name, value } = target as HTMLInputElement;
  if (name) typed[name as Name] = value;
}

function roleText(): TextKey {
  if (isGuest()) return 'notLoggedIn';
  return shownRole() === 'admin' ? 'roleAdmin' : 'roleUser';
}

function submit(event: SubmitEvent): void {
  event.preventDefault();
  if (saving.isRunning()) return;
  refuseNothing();
  const { id, wrong } = whatIsWrong(event.currentTarget as HTMLFormElement) ?? {};
  status = undefined;
  if (id && wrong) refuseAloud(id, wrong, redrawScreen);
  else if (isGuest()) saveAsGuest();
  else void saving.run(saveChanges);
}

function whatIsWrong(form: HTMLFormElement): { id: string; wrong: Wording } | undefined {
  const at = (name: Name, wrong: TextKey) => ({ id: `acc-${name}`, wrong });
  const wrongName = validateProfileName(nowIn('name'));
  if (wrongName) return at('name', wrongName);
  const wrongLine = professions && wrongProfession(professions);
  if (wrongLine || isGuest()) return wrongLine;
  // Half a date reads as an empty one.
  const isHalfDate = (form.elements.namedItem('birthDate') as HTMLInputElement | null)?.validity.badInput;
  const date = nowIn('birthDate').trim();
  if (isHalfDate || (date && !validBirthDate(date))) return at('birthDate', 'profileBadDate');
  const unset = (['workStart', 'workEnd'] as const).filter((name) => !nowIn(name));
  return unset[0] && unset.length === 1 ? at(unset[0], 'profileWorkHoursBoth') : undefined;
}

function saveAsGuest(): void {
  const changed = changedProfessions();
  state.userName = nowIn('name').trim();
  if (changed) keepProfessions(changed.after);
  else save();
  forget();
  toastSaved(changed ? 'professionsSavedLocal' : 'saved');
  redrawScreen();
}

async function saveChanges(): Promise<void> {
  const sameAccount = accountMark();
  const sent = { typed: { ...typed }, professions };
  const changes = changesOf();
  try {
    if (Object.keys(changes).length > 0) await saveProfile(changes);
    if (!sameAccount()) return;
    settle(sent);
    toastSaved(changes.professions ? 'professionsSaved' : 'saved');
    // Both go by the profession.
    if (changes.professions) void Promise.all([professionStudy.load(), howYouWork.load()]);
  } catch (error) {
    if (!sameAccount()) return;
    const kept = error instanceof KnownFailure && error.text;
    if (kept) settle({ typed: {}, professions: sent.professions });
    const text = () => {
      if (kept) return worded(kept);
      return changes.professions ? t('professionSaveFailed') : safeErrMsg(error, 'profileSaveFailed');
    };
    status = text;
    failToast(text());
  }
}

/** What was saved follows the state again; what was typed since stays. */
function settle(sent: { typed: typeof typed; professions: typeof professions }): void {
  for (const [name, value] of Object.entries(sent.typed)) {
    if (typed[name as Name] === value) typed[name as Name] = undefined;
  }
  if (professions === sent.professions) professions = undefined;
}

function changesOf(): ProfileEdit {
  const changed = (name: Name) => typed[name] !== undefined && nowIn(name).trim() !== stored(name);
  const professionsEdit = changedProfessions();
  const [start, end] = [nowIn('workStart'), nowIn('workEnd')];
  return {
    ...(changed('name') && { name: nowIn('name').trim() }),
    ...(professionsEdit && { professions: professionsEdit }),
    ...(changed('birthDate') && { birthDate: nowIn('birthDate') || null }),
    ...(changed('isStudent') && { isStudent: STUDENT[nowIn('isStudent')] ?? null }),
    ...((changed('workStart') || changed('workEnd')) && {
      workHours: start && end ? workHoursText({ start, end }) : null,
    }),
  };
}

function changedProfessions(): ProfileEdit['professions'] {
  if (!professions) return undefined;
  const { before } = professions;
  const after = cleanProfessionList(professions.lines);
  return after.join('\n') === before.join('\n') ? undefined : { before, after };
}
