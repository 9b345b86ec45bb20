import { type Came, cameOf } from '../../shell/kit/account/tried-again';
import { sentAgain } from '../../shell/kit/account/unsent';
import { t } from '../../shell/kit/language';
import type { KeptList } from '../../shell/kit/remote-view';
import { toast, toastNote } from '../../shell/kit/toast';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { type ShopProfile, shopProfile } from '../../store/records/shop';
import { isGuest } from '../../store/roles';
import { isRecord, pick } from '../../util/record';
import { renderDockPanel } from '../dock';

const FIELDS = ['sizes', 'colors', 'styles', 'budget', 'notes'] as const;
type Field = (typeof FIELDS)[number];
export type Entered = Pick<ShopProfile, Field>;

/** What the device notes on the profile; it is stored with it. */
interface Notes {
  /** What counts against the account's: what was changed here until it has taken that, a guest's where it is empty. */
  counts?: 'whole' | 'in gaps' | undefined;
  /** The fields that were changed here; without them, all. */
  changed?: Field[] | undefined;
}

type Kept = ShopProfile & Notes;

/** One exchange after the other, or the account might keep an older profile. */
let last: Promise<unknown> = Promise.resolve();
let isRead = false;
let hasFailed = false;
onAccountChange(() => {
  last = Promise.resolve();
  isRead = hasFailed = false;
});

/** Whether there is none is known once the account's has been read. */
export const profileOnAccount: KeptList = {
  isKnown: () => isGuest() || isRead,
  hasFailed: () => hasFailed,
  pull: pullProfile,
  redraw: renderDockPanel,
};

/** Keeps what differs from the profile that the form showed: another phone may have changed the rest. */
export function saveProfile(entered: Entered, shown: Entered): void {
  const before: Kept | null = state.shopProfile;
  const now = FIELDS.filter((field) => !isSame(entered[field], shown[field]));
  const owed = before?.counts === 'whole' ? (before.changed ?? [...FIELDS]) : [];
  const profile: Kept = shopProfile({ ...(before && pick(before, ...FIELDS)), ...pick(entered, ...now) });
  Object.assign(profile, isGuest() ? { counts: 'in gaps' } : { counts: 'whole', changed: [...owed, ...now] });
  keep(profile);
  toast(t('shpProfileSaved'));
  if (!isGuest()) void tellOutcome();
}

async function tellOutcome(): Promise<void> {
  const sameAccount = accountMark();
  await pullProfile();
  if (!sameAccount()) return;
  if (isUnsent()) toastNote(t('savSavedLocalOnly'));
  else toast(t('shpProfileSaved'));
}

/** Brings the account's profile, and sends it back with what was changed here. Gives whether both worked. */
export function pullProfile(): Promise<Came> {
  const exchanged = last.then(exchange);
  last = exchanged;
  void exchanged.then(payLater);
  return exchanged;
}

async function exchange(): Promise<Came> {
  if (isGuest()) return undefined;
  const sameAccount = accountMark();
  hasFailed = false;
  try {
    const reply = await window.BexaroPlatform?.fetchShopProfile();
    if (!reply || !sameAccount()) return undefined;
    isRead = true;
    const profile = laidOn(isRecord(reply.profile) ? reply.profile : null);
    if (profile?.counts !== 'whole') return true;
    await window.BexaroPlatform?.saveShopProfile(pick(profile, ...FIELDS));
    // What was changed meanwhile follows.
    if (sameAccount() && state.shopProfile === profile)
      keep(Object.assign(profile, { counts: undefined, changed: undefined }));
    return true;
  } catch (error) {
    if (sameAccount()) hasFailed = true;
    return cameOf(error);
  } finally {
    if (!state.shopProfile) renderDockPanel();
  }
}

/** The account's profile with what counts of the device's; that stays as it is where the account has none. */
function laidOn(onAccount: object | null): Kept | null {
  const here: Kept | null = state.shopProfile;
  if (!onAccount) return here;
  const profile: Kept = shopProfile(pick(onAccount as ShopProfile, ...FIELDS, 'updatedAt'));
  const { counts, changed } = here ?? {};
  if (here && counts) {
    const own = counts === 'whole' ? (changed ?? FIELDS) : FIELDS.filter((field) => isEmpty(profile[field]));
    Object.assign(profile, pick(here, ...own), { counts, changed });
  }
  keep(profile);
  return profile;
}

function keep(profile: Kept): void {
  state.shopProfile = profile;
  save();
  renderDockPanel();
}

function isSame(one: Entered[Field], other: Entered[Field]): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}

function isEmpty(value: Entered[Field]): boolean {
  return value === null || (typeof value !== 'number' && value.length === 0);
}

const isUnsent = () => (state.shopProfile as Kept | null)?.counts === 'whole' && !isGuest();
const payLater = sentAgain({ isDue: isUnsent, send: pullProfile });
