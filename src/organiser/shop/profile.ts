import { t } from '../../shell/kit/language';
import { toastNote, toastSaved } from '../../shell/kit/toast';
import { accountMark } from '../../store/account';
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
}

const FIELDS = ['sizes', 'colors', 'styles', 'budget', 'notes'] as const;
type Entered = Pick<ShopProfile, (typeof FIELDS)[number]>;

/** The newest profile that went out. The next one waits for it, or the account might keep the older one. */
let sent: Promise<unknown> = Promise.resolve();

export function saveProfile(entered: Entered): void {
  const profile: ShopProfile & Notes = shopProfile({ ...entered });
  profile.counts = isGuest() ? 'in gaps' : 'whole';
  state.shopProfile = profile;
  save();
  renderDockPanel();
  toastSaved('shpProfileSaved');
  if (!isGuest()) sent = sent.then(() => send(profile));
}

async function send(profile: ShopProfile & Notes): Promise<void> {
  // A later one says it all, and another account has its own.
  if (state.shopProfile !== profile) return;
  const sameAccount = accountMark();
  const request = window.BexaroPlatform?.saveShopProfile(pick(profile, ...FIELDS));
  if (!request) return;
  const isTaken = await request.then(
    () => true,
    () => false,
  );
  if (isTaken) {
    profile.counts = undefined;
    save();
  }
  if (!sameAccount()) return;
  if (isTaken) toastSaved('shpProfileSaved');
  else toastNote(t('savSavedLocalOnly'));
}

/** Brings the account's profile. Gives whether its answer came. */
export async function pullProfile(): Promise<boolean> {
  const kept: (ShopProfile & Notes) | null = state.shopProfile;
  if (kept?.counts === 'whole') return true;
  const sameAccount = accountMark();
  const reply = await Promise.resolve(window.BexaroPlatform?.fetchShopProfile()).catch(() => undefined);
  if (!reply || !sameAccount()) return false;
  // What was saved meanwhile is newer.
  if (isRecord(reply.profile) && state.shopProfile === kept) {
    const profile = shopProfile(pick(reply.profile, ...FIELDS, 'updatedAt'));
    if (kept?.counts) fillGaps(profile, kept);
    state.shopProfile = profile;
    save();
    renderDockPanel();
  }
  return true;
}

function fillGaps(profile: ShopProfile, { counts, ...guests }: ShopProfile & Notes): void {
  const gaps = FIELDS.filter((name) => isEmpty(profile[name]));
  Object.assign(profile, pick(guests, ...gaps), { counts });
}

function isEmpty(value: Entered[keyof Entered]): boolean {
  return value === null || (typeof value !== 'number' && value.length === 0);
}
