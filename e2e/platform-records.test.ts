import { test } from 'vitest';
import { expect, openApp, signedInPhone } from './app';

type Platform = NonNullable<Window['BexaroPlatform']>;

/** For each kind of record: saves one as a room does, and reads where the rooms look for it. Runs in the page. */
const kinds: Record<string, (platform: Platform) => Promise<unknown[] | undefined>> = {
  async goals(platform) {
    const made = await platform.createGoalOnPlatform({ title: 'Run', desc: '5 km', category: 'health' });
    const goals = (await platform.fetchGoals())?.goals;
    return goals?.filter(({ id, description }) => id === made?.goal.id && description === '5 km');
  },
  async tasks(platform) {
    const made = await platform.saveUserTask({ title: 'Bread', date: '', note: '' });
    await platform.updateUserTask(made?.task.id ?? 0, { done: true, evidence: 'Eaten' });
    return (await platform.fetchUserTasks())?.tasks.filter(({ doneAt, evidence }) => doneAt && evidence === 'Eaten');
  },
  async memory(platform) {
    await platform.saveMemoryItem('Prefers tea', 'preferences');
    return (await platform.fetchMemoryItems())?.items.filter(({ group }) => group === 'preferences');
  },
  async notebooks(platform) {
    const made = await platform.createNotebookOnPlatform('Trip', ['c1']);
    await platform.createSpacePin({ kind: 'notebook', refId: String(made?.notebook.id), title: 'Trip' });
    const pins = (await platform.fetchSpacePins())?.pins;
    return pins && (await platform.fetchNotebooks())?.notebooks.filter(({ id }) => pins[0]?.refId === String(id));
  },
  async buttons(platform) {
    const made = await platform.createCustomButton('Guide', { kind: 'guide' });
    return (await platform.fetchCustomButtons()).filter(({ id }) => id === made?.button.id);
  },
  async automations(platform) {
    const made = await platform.createAutomation('chat_reminder', '00:00', 'Water');
    await platform.reportAutomationRun(made?.automation.id ?? '', 'ok');
    const due = await platform.fetchDueAutomations();
    return due.length ? [] : (await platform.fetchAutomations()).filter(({ lastRunStatus }) => lastRunStatus === 'ok');
  },
  async appointments(platform) {
    const made = await platform.createExpertAppointment('business', 'A simple plan for a calm week');
    const approval = made?.appointment.approvalId ?? 0;
    const { pending } = (await platform.fetchPlatformApprovals()) ?? {};
    await platform.decidePlatformApproval(approval, 'once', 'expert.appoint');
    const cards = await platform.fetchExpertCards();
    return pending?.some(({ id }) => id === approval) ? cards.filter(({ status }) => status === 'done') : [];
  },
  async quiet(platform) {
    await platform.saveQuietPrefs({ enabled: true });
    await platform.notifyQuiet({ kind: 'proactive', title: 'Later', body: '', source: 'proactive' });
    await platform.saveQuietPrefs({ enabled: false, until: null });
    return (await platform.fetchDeferredNotifications())?.deferred;
  },
  async requests(platform) {
    await platform.enqueueRequest({ command: 'Plan lunch', channel: 'chat' });
    return (await platform.fetchRequestQueue())?.queue;
  },
  async savings(platform) {
    const made = await platform.saveSavingsPurchase({ name: 'Fridge', price: 300, market: 'Souk' });
    const check = { purchaseId: made?.purchase.id ?? 0, currentPrice: 250, market: 'Mall' };
    const found = await platform.checkSavingsPriceDrop(check);
    await platform.decideSavingsRefund(found?.drop ? found.refund.id : 0, 'approved');
    return (await platform.fetchSavingsRefunds())?.refunds.filter(({ status }) => status === 'review_approved');
  },
  async savingsGoals(platform) {
    const made = await platform.saveSavingsGoal({ title: 'Trip', targetAmount: 100 });
    await platform.depositSavingsGoal(made?.goal.id ?? 0, 25);
    await platform.saveSavingsExpense(made?.goal.id ?? 0, { category: 'Tickets', amount: 5 });
    const expenses = (await platform.fetchSavingsExpenses(made?.goal.id ?? 0))?.expenses;
    return expenses?.[0] && (await platform.fetchSavingsGoals())?.goals.filter(({ savedAmount }) => savedAmount === 25);
  },
  async savingsBills(platform) {
    const made = await platform.saveSavingsBill({ provider: 'Net', planName: 'Fast', monthlyAmount: 30 });
    const plan = { provider: 'Web', planName: 'Same', monthlyAmount: 20, source: 'user' as const };
    const compared = await platform.saveSavingsPlan(made?.bill.id ?? 0, plan);
    return compared?.plan.id ? (await platform.fetchSavingsBills())?.bills : [];
  },
  async subscriptions(platform) {
    const terms = { amount: 9, period: 'monthly', source: 'manual', lastUsedAt: null, cancelInstructions: '' } as const;
    const made = await platform.saveSavingsSubscription({ name: 'Films', ...terms });
    await platform.updateSavingsSubscription(made?.subscription.id ?? 0, { status: 'cancel_requested' });
    const all = (await platform.fetchSavingsSubscriptions())?.subscriptions;
    return all?.filter(({ status }) => status === 'cancel_requested');
  },
  async comparisons(platform) {
    const made = await platform.saveSavingsComparison({ title: 'Fridge' });
    const option = { name: 'Cold', seller: 'Souk', price: 300, rating: 4, ratingSource: '' };
    await platform.saveSavingsComparisonOption(made?.comparison.id ?? 0, option);
    return (await platform.fetchSavingsComparisonDetail(made?.comparison.id ?? 0))?.options;
  },
  async features(platform) {
    const made = await platform.saveFeatureComparison({ title: 'Phone' });
    const option = { name: 'Small', seller: '', price: null, specs: [{ name: 'Size', value: '5' }] };
    await platform.saveFeatureOption(made?.comparison.id ?? 0, option);
    return (await platform.fetchFeatureComparisonDetail(made?.comparison.id ?? 0))?.options[0]?.specs;
  },
  async listings(platform) {
    const made = await platform.saveMarketListing({ title: 'Chair', seller: '', price: 5, url: '', notes: '' });
    const listingId = made?.listing.id ?? 0;
    const written = await platform.saveMarketDraft(listingId, {});
    await platform.reviewMarketDraft(written?.draft.id ?? 0, 'approved');
    await platform.savePickup({ listingId, place: 'Home', pickupDate: null });
    return written?.draft.draftText ? (await platform.fetchPickups())?.pickups : [];
  },
  async policies(platform) {
    const coverage = { third_party: true, comprehensive: false, theft: false, fire: false, roadside: false };
    const policy = {
      insurer: 'Safe',
      coverage: { ...coverage, agency_repair: true },
      price: 90,
      period: 'yearly' as const,
    };
    await platform.saveInsurancePolicy(policy);
    const policies = (await platform.fetchInsurancePolicies())?.policies;
    return policies?.filter((kept) => kept.coverage.agency_repair && !kept.coverage.fire);
  },
  async rooms(platform) {
    const made = await platform.saveRoom({ name: 'Kitchen', widthM: 3, lengthM: 4 });
    const placed = await platform.saveRoomItem(made?.room.id ?? 0, { name: 'Table', x: 10, y: 10, w: 20, h: 20 });
    await platform.updateRoomItem(placed?.item.id ?? 0, { x: 50, y: 60 });
    return (await platform.fetchRoomDetail(made?.room.id ?? 0))?.items.filter(({ x, w }) => x === 50 && w === 20);
  },
  async outfits(platform) {
    await platform.saveShopOutfit({ title: 'Work', items: ['Shirt'], occasion: '', season: '' });
    await platform.saveShopProfile({ sizes: ['M'], colors: [], styles: [], budget: null, notes: '' });
    return (await platform.fetchShopProfile())?.profile?.sizes[0] ? (await platform.fetchShopOutfits())?.outfits : [];
  },
  async flights(platform) {
    const route = { flightDate: '2024-05-08', origin: 'AMM', destination: 'CAI' };
    const made = await platform.saveTravelFlight({ flightNumber: 'RJ 501', ...route });
    await platform.updateTravelFlightStatus(made?.flight.id ?? 0, 'On time');
    return (await platform.fetchTravelFlights())?.flights.filter(({ statusText }) => statusText === 'On time');
  },
  async artists(platform) {
    const made = await platform.saveTravelArtist({ name: 'Nour' });
    await platform.reviewTravelArtist(made?.artist.id ?? 0, { review: 'approved', seatInfo: 'A1', totalPrice: 20 });
    return (await platform.fetchTravelArtists())?.artists.filter(({ seatInfo }) => seatInfo === 'A1');
  },
  async events(platform) {
    const made = await platform.saveTravelEvent({ title: 'Fair', eventDate: null, venue: '', totalPrice: null });
    await platform.setTravelEventCalendar(made?.event.id ?? 0, { checked: 'manual', note: 'Free' });
    return (await platform.fetchTravelEvents())?.events.filter(({ calendarChecked }) => calendarChecked === 'manual');
  },
  async meals(platform) {
    await platform.saveMeal({ name: 'Lentils', day: '2024-05-08', calories: 300 });
    const meals = await platform.fetchMeals('2024-05-08');
    return meals?.totalCalories === 300 ? meals.meals : [];
  },
  async habits(platform) {
    const made = await platform.saveHabit({ habit: 'Smoking', reasons: ['Health'], steps: [] });
    await platform.checkinHabit(made?.habit?.id ?? 0, { day: '2024-05-08' });
    return (await platform.fetchHabits())?.habits.filter(({ checkinDays }) => checkinDays === 1);
  },
  async imports(platform) {
    const made = await platform.saveImport({ source: 'Notes', title: 'Recipes', content: 'Soup' });
    await platform.setImportStatus(made?.import.id ?? 0, 'approve');
    return (await platform.fetchImports())?.imports.filter(({ status }) => status === 'approved');
  },
  async inbox(platform) {
    await platform.saveMutedSender({ sender: 'Ads' });
    await platform.saveInboxDecision({ sender: 'Rania', subject: 'Offer', decision: 'reply' });
    const inbox = await platform.fetchInbox();
    return inbox?.muted.length ? inbox.decisions : [];
  },
  async household(platform) {
    await platform.saveShoppingItem({ name: 'Rice', qty: 2, unit: 'kg' });
    await platform.saveHouseholdOrder({ name: 'Lamp', note: '' });
    await platform.saveHouseholdBill({ name: 'Water', amount: 9, dueDate: '2024-05-08' });
    await platform.saveHealthHabit({ name: 'Walk', kind: 'health', time: '18:00', note: '' });
    const counts = await platform.fetchHousewifeSummary();
    const isCounted = counts?.shoppingLeft === 1 && counts.ordersOpen === 1 && counts.billsDue === 1;
    const orders = (await platform.fetchHouseholdOrders())?.orders;
    return isCounted && orders ? (await platform.fetchHealthHabits())?.habits : [];
  },
  async kids(platform) {
    await platform.saveKidsAppointment({ childName: 'Lian', title: 'Dentist', date: '2024-05-08' });
    return (await platform.fetchKidsAppointments())?.appointments;
  },
  async assets(platform) {
    await platform.saveUserAsset({ name: 'Passport', type: 'passport', expiryDate: '2024-05-08' });
    await platform.saveCarMaintenance({ date: '2024-05-08', km: 9000 });
    return (await platform.fetchCarMaintenance())?.last ? (await platform.fetchUserAssets())?.alerts : [];
  },
  async places(platform) {
    const made = await platform.saveModes({ action: 'addPlace', label: 'Shop', mode: 'work', consent: true });
    const record = await platform.saveModes({ action: 'checkIn', id: made?.places[0]?.id ?? 0 });
    return record?.currentMode === 'work' ? record.places : [];
  },
  async recipes(platform) {
    await platform.saveRecipe({ name: 'Soup', ingredients: 'Lentils', steps: 'Boil', quick: true });
    return (await platform.fetchRecipes(true))?.recipes;
  },
  async prices(platform) {
    await platform.saveMarketPrice({ name: 'Rice', price: 1.5, market: 'Souk', barcode: '629' });
    const latest = await platform.fetchLatestMarketPrice('rice');
    return latest?.found ? (await platform.fetchMarketPrices({ barcode: '629' }))?.prices : [];
  },
  async news(platform) {
    const card = { title: 'Fair', summary: '', url: null, imageUrl: null, deadlineAt: null };
    const made = await platform.addNewsCard(card);
    await platform.discussNewsCard(made?.card.id ?? '', 'Shall we?');
    await platform.likeNewsCard(made?.card.id ?? '');
    return (await platform.fetchNews())?.cards.filter(({ liked, comments }) => liked && comments.length === 1);
  },
  async podcasts(platform) {
    await platform.savePlayPodcast({ action: 'createSeries', title: 'History', topic: '' });
    const [series] = (await platform.fetchPlayPodcasts())?.series ?? [];
    await platform.savePlayPodcast({ action: 'addEpisode', seriesId: series?.id ?? 0, title: 'One', script: 'Once' });
    return (await platform.fetchPlayPodcasts())?.series[0]?.episodes;
  },
  async games(platform) {
    await platform.savePlayGameResult({ game: 'whack', score: 12, hits: 12, misses: 1, durationMs: 30_000 });
    const games = await platform.fetchPlayGames();
    return games?.best === 12 ? games.sessions : [];
  },
  async attendance(platform) {
    await platform.saveAttendanceEmployee({ name: 'Omar' });
    const [employee] = (await platform.fetchAttendanceEmployees())?.employees ?? [];
    await platform.saveAttendanceRecord({ employeeId: employee?.id ?? 0, date: '2024-05-08', checkIn: '08:00' });
    const report = (await platform.fetchAttendanceDaily('2024-05-08'))?.report;
    return report?.counts.present === 1 ? (await platform.fetchAttendanceRecords())?.records : [];
  },
  async profession(platform) {
    await platform.saveProfession('حلاق');
    await platform.saveDyeMix({ name: 'Copper', formula: '1:2', note: '' });
    const study = await platform.fetchProfessionStudy();
    return study?.matched === 'hairdresser' ? (await platform.fetchDyeMixes())?.mixes : [];
  },
};

test('whatever a room saves on the account comes back where the rooms look for it', async () => {
  const { phone } = await signedInPhone();
  const app = await openApp(phone);
  const platform = await app.evaluateHandle(() => window.BexaroPlatform as Platform);
  const found: Record<string, number | undefined> = {};
  for (const [kind, roundTrip] of Object.entries(kinds))
    found[kind] = (await app.evaluate(roundTrip, platform))?.length;
  expect(found).toEqual(Object.fromEntries(Object.keys(kinds).map((kind) => [kind, 1])));
});
