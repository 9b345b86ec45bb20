import { t } from '../../shell/kit/language';
import { onPlatformBack } from '../../shell/kit/platform-back';
import { toast, toastNote } from '../../shell/kit/toast';
import { roads } from '../../shell/kit/unsent';
import { accountMark, onAccountChange } from '../../store/account';
import { state } from '../../store/live-state';
import { save } from '../../store/persistence';
import { type ShopProfile, shopProfile } from '../../store/records/shop';
import { isGuest } from '../../store/roles';
import { isRecord, pick } from '../../util/record';
import { renderDockPanel } from '../dock';

/** What the device notes on the profile; it is stored with it. */
interface Notes {
  /** What counts against the account's: all of it until the account has taken it, a guest's where that one is empty. */
  counts?: 'whole' | 'in gaps' | undefined;
  /** What the account had when this one was saved. Without it nobody knows, and this one holds. */
  replaces?: string | undefined;
}

type Kept = ShopProfile & Notes;

const FIELDS = ['sizes', 'colors', 'styles', 'budget', 'notes'] as const;
type Entered = Pick<ShopProfile, (typeof FIELDS)[number]>;

/** The newest profile that went out. The next one waits for it, or the account might keep the older one. */
let sent: Promise<unknown> = Promise.resolve();

/** What the account had at the last look; an empty text for no profile. */
let known: string | undefined;
onAccountChange(() => {
  known = undefined;
});

export function saveProfile(entered: Entered): void {
  const before: Kept | null = state.shopProfile;
  const profile: Kept = shopProfile({ ...entered });
  profile.counts = isGuest() ? 'in gaps' : 'whole';
  profile.replaces = before?.counts ? before.replaces : before ? wordsOf(before) : known;
  state.shopProfile = profile;
  save();
  renderDockPanel();
  toast(t('shpProfileSaved'));
  if (!isGuest()) void tellOutcome(profile);
}

async function tellOutcome(profile: Kept): Promise<void> {
  const sameAccount = accountMark();
  sent = sent.then(() => send(profile));
  const isTaken = await sent;
  if (!sameAccount() || isTaken === undefined) return;
  if (isTaken) toast(t('shpProfileSaved'));
  else toastNote(t('savSavedLocalOnly'));
}

/** Gives whether the account took it; nothing where it did not go out. */
async function send(profile: Kept): Promise<boolean | undefined> {
  // A later one says it all, another account has its own, and an earlier request may have arrived.
  if (state.shopProfile !== profile || profile.counts !== 'whole') return undefined;
  try {
    await window.BexaroPlatform?.saveShopProfile(pick(profile, ...FIELDS));
  } catch {
    return false;
  }
  noteTaken(profile);
  return true;
}

function noteTaken(profile: Kept): void {
  Object.assign(profile, { counts: undefined, replaces: undefined });
  save();
}

/** Brings the account's profile, or sends what it has not taken yet. Gives whether its answer came. */
export async function pullProfile(): Promise<boolean> {
  const kept: Kept | null = state.shopProfile;
  const sameAccount = accountMark();
  const reply = await Promise.resolve(window.BexaroPlatform?.fetchShopProfile()).catch(() => undefined);
  if (!reply || !sameAccount()) return false;
  const profile = isRecord(reply.profile) ? shopProfile(pick(reply.profile, ...FIELDS, 'updatedAt')) : null;
  known = wordsOf(profile);
  const now: Kept | null = state.shopProfile;
  if (now !== kept) {
    // What was saved meanwhile is newer.
    if (now?.counts === 'whole') now.replaces = known;
  } else if (kept?.counts === 'whole') await settle(kept, profile);
  else if (profile) takeOver(kept?.counts ? withGapsFilled(profile, kept) : profile);
  return true;
}

/** The account has taken an unsent profile after all, or gets it now, unless another phone has changed it since. */
async function settle(unsent: Kept, onAccount: ShopProfile | null): Promise<void> {
  const { replaces = known } = unsent;
  if (known === wordsOf(unsent)) noteTaken(unsent);
  else if (!onAccount || known === replaces) {
    sent = sent.then(() => send(unsent));
    await sent;
  } else {
    takeOver(onAccount);
    toastNote(t('shpProfileReplaced'));
  }
}

function takeOver(profile: ShopProfile): void {
  state.shopProfile = profile;
  save();
  renderDockPanel();
}

function wordsOf(profile: ShopProfile | null): string {
  return profile ? JSON.stringify(pick(profile, ...FIELDS)) : '';
}

function withGapsFilled(profile: ShopProfile, { counts, ...guests }: Kept): Kept {
  const gaps = FIELDS.filter((name) => isEmpty(profile[name]));
  return Object.assign(profile, pick(guests, ...gaps), { counts });
}

function isEmpty(value: Entered[keyof Entered]): boolean {
  return value === null || (typeof value !== 'number' && value.length === 0);
}

const isUnsent = () => (state.shopProfile as Kept | null)?.counts === 'whole' && !isGuest();
onPlatformBack(() => {
  if (isUnsent()) void pullProfile();
});
roads.push({ isDue: isUnsent, send: pullProfile });
