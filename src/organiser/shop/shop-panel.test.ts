import { beforeEach, expect, test } from 'vitest';
import { PlatformError } from '../../platform/platform-error';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { noteAccountChange } from '../../store/account';
import { replaceState, state } from '../../store/live-state';
import { handValuesOver } from '../../store/own-values';
import { handRecordsOver } from '../../store/owner';
import type { FeatureComparison } from '../../store/records/shop';
import { blankState, migrate } from '../../store/state-fields';
import { signInAs } from '../../testing/account';
import { fillIn, tap } from '../../testing/dock-panel';
import { showPage } from '../../testing/page';
import { answer, asked, slowPlatform } from '../../testing/slow-platform';
import { setDock } from '../dock';
import { addOption, comparisons, drafts, listings, pickups, pullComparisons, roomItems, rooms } from './lists';
import './shop-panel';

beforeEach(() => {
  showPage();
  replaceState(blankState());
  signInAs('a@example.com');
  noteAccountChange();
  setDock('chat');
  slowPlatform();
});

function restart(): void {
  replaceState(migrate(JSON.parse(JSON.stringify(state))));
  noteAccountChange();
  setDock('chat');
  setDock('shop');
}

/** What an account holds. A request is carried out when it is answered. */
function smallAccount() {
  let lastId = 20;
  const rows = {
    comparisons: [{ id: 1, title: 'هاتف' }],
    options: [{ id: 2, parent: 1, name: 'Nokia' }],
    listings: [{ id: 3, title: 'دراجة' }],
    drafts: [] as { id: number; parent: number; draftText: string }[],
    pickups: [{ id: 4, listingId: 3, place: 'إربد' }],
    rooms: [
      { id: 5, name: 'الجلوس' },
      { id: 6, name: 'النوم' },
    ],
    items: [
      { id: 7, parent: 5, name: 'كنبة', x: 50 },
      { id: 8, parent: 6, name: 'سرير', x: 0 },
    ],
  };
  const add = <Row extends { id: number }>(list: Row[], fields: object) => {
    const row = { ...fields, id: ++lastId } as Row;
    list.push(row);
    return row;
  };
  const partsOf = <Part extends { parent: number }>(list: Part[], id: unknown) =>
    list.filter(({ parent }) => parent === id);
  const operations: Record<string, (...sent: never[]) => unknown> = {
    fetchShopProfile: () => ({ profile: null }),
    fetchShopOutfits: () => ({ outfits: [] }),
    fetchInsurancePolicies: () => ({ policies: [] }),
    fetchFeatureComparisons: () => ({ comparisons: rows.comparisons }),
    fetchFeatureComparisonDetail: (id) => ({ options: partsOf(rows.options, id) }),
    fetchMarketListings: () => ({ listings: rows.listings }),
    fetchPickups: () => ({ pickups: rows.pickups }),
    fetchRooms: () => ({ rooms: rows.rooms }),
    fetchRoomDetail: (id) => ({ items: partsOf(rows.items, id) }),
    saveRoom: (room) => ({ room: add(rows.rooms, room) }),
    saveMarketListing: (listing) => ({ listing: add(rows.listings, listing) }),
    saveMarketDraft: (parent, { text }) => ({ draft: add(rows.drafts, { parent, draftText: text }) }),
    saveFeatureOption: (parent, option) => ({ option: add(rows.options, { parent, ...(option as object) }) }),
    savePickup: (pickup) => ({ pickup: add(rows.pickups, pickup) }),
    saveRoomItem: (parent, item) => ({ item: add(rows.items, { parent, ...(item as object) }) }),
    deleteRoomItem: (id) => {
      rows.items = rows.items.filter((item) => item.id !== id);
    },
    updateRoomItem: (id, place) => Object.assign(rows.items.find((item) => item.id === id) ?? {}, place),
  };

  /** Answers everything that is asked, the newest first if so wanted. Some answers may get lost. */
  async function answerAll({
    newestFirst = false,
    lost,
    losses = Number.POSITIVE_INFINITY,
  }: {
    newestFirst?: boolean;
    lost?: RegExp;
    losses?: number;
  } = {}): Promise<void> {
    for (let next = asked.at(newestFirst ? -1 : 0); next; next = asked.at(newestFirst ? -1 : 0)) {
      const reply = structuredClone(operations[next.name]?.(...(next.sent as never[])));
      const isLost = lost?.test(next.name) && losses-- > 0;
      await next.settle(isLost ? new Error('lost') : reply);
    }
  }
  return { rows, answerAll };
}

const named = <Entry extends { name: string }>(list: Entry[], name: string) =>
  list.find((entry) => entry.name === name) as Entry;

test.each([
  { newestFirst: false },
  { newestFirst: true },
  { newestFirst: false, lost: /^save/ },
  { newestFirst: true, lost: /^save/ },
])('what is added, moved and deleted during a pull is there once, each part on its record: %o', async (how) => {
  const account = smallAccount();
  setDock('shop');
  await account.answerAll(how);
  restart();
  const [phone] = comparisons.records() as [FeatureComparison];
  const sleeping = named(rooms.records(), 'النوم');
  addOption(phone, { name: 'LG', price: 99.5 });
  pickups.add({ listingId: listings.records()[0]?.id, place: 'عمّان' });
  roomItems.add({ roomId: sleeping.id, name: 'TV', x: 10 });
  roomItems.change(named(roomItems.records(), 'كنبة'), { x: 55 }, 'move');
  roomItems.remove(named(roomItems.records(), 'سرير'));
  await account.answerAll(how);
  restart();
  await account.answerAll(how);

  expect(state.featureComparisons.map(({ options }) => options.map(({ name }) => name))).toEqual([['Nokia', 'LG']]);
  expect(state.pickups.map(({ listingId, place }) => [listingId, place])).toEqual([
    [state.marketListings[0]?.id, 'عمّان'],
    [state.marketListings[0]?.id, 'إربد'],
  ]);
  const places = state.roomItems.map(({ roomId, name, x }) => [
    state.rooms.find(({ id }) => id === roomId)?.name,
    name,
    x,
  ]);
  expect(places).toEqual([
    ['النوم', 'TV', 10],
    ['الجلوس', 'كنبة', 55],
  ]);
  expect(account.rows.items).toMatchObject([
    { name: 'كنبة', x: 55 },
    { name: 'TV', x: 10 },
  ]);
});

test.each([undefined, /^save(Room|MarketListing)$/, /^save/])(
  'what hangs on a record follows it once, whether its answer is late or lost: %s',
  async (lost) => {
    const account = smallAccount();
    setDock('shop');
    await account.answerAll();
    const roomId = rooms.add({ name: 'المطبخ' }).id;
    const table = roomItems.add({ roomId, name: 'طاولة', x: 10 });
    roomItems.change(table, { x: 15 }, 'move');
    const listingId = listings.add({ title: 'خلاط' }).id;
    pickups.add({ listingId, place: 'السلط' });
    drafts.add({ listingId, draftText: 'هل السعر نهائي؟' });
    expect(asked.map(({ name }) => name)).toEqual(['saveRoom', 'saveMarketListing']);
    await account.answerAll(lost && { lost });
    restart();
    await account.answerAll();
    const [kitchen, mixer] = [account.rows.rooms.at(-1)?.id, account.rows.listings.at(-1)?.id];
    expect(account.rows.items.filter(({ parent }) => parent === kitchen)).toMatchObject([{ name: 'طاولة', x: 15 }]);
    expect(account.rows.pickups.filter((pickup) => pickup.listingId === mixer)).toMatchObject([{ place: 'السلط' }]);
    expect(new Set(account.rows.drafts.map((draft) => [draft.parent, draft.draftText].join()))).toEqual(
      new Set([`${mixer},هل السعر نهائي؟`]),
    );
    expect([state.rooms.length, state.roomItems.length, state.marketListings.length, state.pickups.length]).toEqual([
      account.rows.rooms.length,
      account.rows.items.length,
      account.rows.listings.length,
      account.rows.pickups.length,
    ]);
  },
);

test('what hangs on a record that the account refuses stays on the device with it', async () => {
  const roomId = rooms.add({ name: 'المطبخ' }).id;
  roomItems.add({ roomId, name: 'طاولة' });
  await answer('saveRoom', new PlatformError('', 400));
  expect(asked).toEqual([]);
  expect(state.roomItems).toMatchObject([{ name: 'طاولة', serverId: null }]);
});

test('a room whose furniture can’t be read hides no other’s', async () => {
  const account = smallAccount();
  setDock('shop');
  await account.answerAll({ lost: /^fetchRoomDetail$/, losses: 1 });
  expect(state.roomItems).toHaveLength(1);
  setDock('chat');
  setDock('shop');
  await account.answerAll();
  expect(state.roomItems.map(({ name }) => name).sort()).toEqual(['سرير', 'كنبة'].sort());
});

test('a pickup waits for its listing when that one could not be read', async () => {
  const account = smallAccount();
  setDock('shop');
  await account.answerAll({ lost: /^fetchMarketListings$/ });
  expect(state.pickups).toEqual([]);
  setDock('chat');
  setDock('shop');
  await account.answerAll();
  expect(state.pickups).toMatchObject([{ listingId: state.marketListings[0]?.id, place: 'إربد' }]);
});

test('the platform writes a draft, but not one that was decided on', async () => {
  await fillIn('shop', 'shpTabMarket', 'shpAddListing', { shTitle: 'دراجة' });
  await answer('saveMarketListing', { listing: { id: 3 } });
  await fillIn('shop', 'shpTabMarket', 'shpDraft', {});
  expect(await answer('saveMarketDraft', { draft: { id: 4, draftText: 'هل السعر نهائي؟' } })).toEqual([3, {}]);
  expect(byId('dockPanel').textContent).toContain('هل السعر نهائي؟');
  await fillIn('shop', 'shpTabMarket', 'shpDraft', { shText: 'أدفع 40' });
  tap('savReviewApprove');
  await answer('saveMarketDraft', { draft: { id: 5, draftText: 'أدفع 90' } });
  expect(state.marketDrafts).toMatchObject([
    { draftText: 'أدفع 40', status: 'review_approved', serverId: 5 },
    { draftText: 'هل السعر نهائي؟', status: 'draft', serverId: 4 },
  ]);
});

const account = { sizes: ['M'], colors: [], styles: [], budget: null, notes: 'من الحساب' };
const saveProfile = (shSizes: string, shColors = '') =>
  fillIn('shop', 'shpTabProfile', 'shpSaveProfile', { shSizes, shColors });

test('what was changed of the profile goes out until the account has it, and the other phone’s part stays', async () => {
  const elsewhere = { ...account, notes: 'حساسية من الصوف' };
  await saveProfile('S، L');
  await answer('fetchShopProfile', { profile: account });
  await answer('saveShopProfile', new Error('offline'));
  await answer('fetchShopProfile', new Error('offline'));
  expect(byId('toast').textContent).toContain(t('savSavedLocalOnly'));
  restart();
  await answer('fetchShopProfile', { profile: elsewhere });
  const whole = { ...elsewhere, sizes: ['S', 'L'] };
  expect(await answer('saveShopProfile', new Error('offline'))).toEqual([whole]);
  await fillIn('shop', 'shpTabProfile', 'shpSaveProfile', { shSizes: 'S، L', shBudget: '50' });
  await answer('fetchShopProfile', { profile: elsewhere });
  expect(await answer('saveShopProfile', {})).toEqual([{ ...whole, budget: 50 }]);
  restart();
  await answer('fetchShopProfile', { profile: account });
  expect(state.shopProfile).toMatchObject(account);
});

test('that there is no profile is said once the account has said so', async () => {
  setDock('shop');
  const isSaid = () => byId('dockPanel').textContent?.includes(t('shpProfileEmpty'));
  expect(isSaid()).toBe(false);
  await answer('fetchShopProfile', new PlatformError('asleep', 503));
  expect(isSaid()).toBe(false);
  tap('retry');
  await answer('fetchShopProfile', { profile: null });
  expect(isSaid()).toBe(true);
});

test.each([
  [403, undefined],
  [503, false],
])('comparisons that get status %i are asked for again unless that is a refusal', async (status, came) => {
  const pulled = pullComparisons();
  await answer('fetchFeatureComparisons', { comparisons: [{ id: 1, title: 'هاتف' }] });
  await answer('fetchFeatureComparisonDetail', new PlatformError('', status));
  expect(await pulled).toBe(came);
  const again = pullComparisons();
  await answer('fetchFeatureComparisons', new PlatformError('', status));
  expect(await again).toBe(came);
});

test('a guest’s profile fills what the account’s leaves empty, and nobody else sees it', async () => {
  signInAs('');
  await saveProfile('S', 'أزرق');
  expect(asked).toEqual([]);
  changeAccount('', 'a@example.com');
  await answer('fetchShopProfile', { profile: account });
  expect(state.shopProfile).toMatchObject({ ...account, colors: ['أزرق'] });
  changeAccount('a@example.com', 'b@example.com');
  expect(state.shopProfile).toBeNull();
});

function changeAccount(from: string, to: string): void {
  signInAs(to);
  handRecordsOver(from);
  handValuesOver(from);
  noteAccountChange();
  setDock('shop');
}
