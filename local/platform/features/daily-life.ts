import type {
  DailyMeal,
  DailyMeals,
  DayGatherResult,
  DayPlan,
  HabitPlan,
  ImportCard,
  Inbox,
  InboxDecision,
  InboxPreviewResult,
  MutedSender,
  SiteCopyRequest,
} from '../../../src/platform/endpoints/daily-life';
import { webAddress } from '../../../src/util/address';
import { textOf } from '../../../src/util/text';
import { ammanClock, ammanDay, NIGHT_ENDS, nowIso } from '../../../src/util/time';
import { addingOrDeleting, listing } from '../collection';
import { dayAfter } from '../days';
import { type Asked, type Feature, get, post } from '../feature';
import {
  always,
  day,
  needed,
  number,
  oneOf,
  optional,
  type Reader,
  readFields,
  trimmed,
  written,
  writtenList,
} from '../fields';
import { files } from '../files';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';
import { askApproval } from './approvals';
import { calendarOf, unreadMail } from './mailbox';

type KeptMeal = DailyMeal & { day: string };
type KeptHabit = Omit<HabitPlan, 'checkinDays'> & { checkins: string[] };

const meals = table<KeptMeal>('meals');
const habits = table<KeptHabit>('habit-plans');
const plans = table<DayPlan & { id: number; day: string }>('day-plans');
const imports = table<ImportCard>('imports');
const decisions = table<InboxDecision & { id: number }>('inbox-decisions');
const muted = table<MutedSender>('muted-senders');

const path = '/api/vorla/batch11a';
const webLink: Reader<string | null> = (value) => webAddress(value, '') ?? null;

const copies = {
  table: table<SiteCopyRequest>('site-copies'),
  path: `${path}/site-copies`,
  list: 'copies',
  fields: { url: needed(webLink), title: written },
};

/** The days of the account's user: meals, habits to give up, the plan, and what came in from elsewhere. */
export const dailyLifeFeatures: Feature[] = [
  get<DailyMeals>(`${path}/meals`, ({ mine, query }) => {
    const asked = day(query.get('day'), 'day') ?? ammanDay();
    const eaten = mine(meals)
      .all()
      .filter((meal) => meal.day === asked);
    const counted = eaten.flatMap(({ calories }) => calories ?? []);
    return { meals: eaten, totalCalories: counted.length ? counted.reduce((sum, one) => sum + one, 0) : null };
  }),
  addingOrDeleting({
    table: meals,
    path: `${path}/meals`,
    item: 'meal',
    file: 'photoFileId',
    fields: {
      name: needed(written),
      day: needed(day),
      calories: optional(number(0, 100_000)),
      photoFileId: optional(trimmed(128)),
    },
  }),

  get<{ habits: HabitPlan[] }>(`${path}/habits`, ({ mine }) => ({ habits: mine(habits).all().map(withDays) })),
  post<{ habit?: HabitPlan }>(`${path}/habits`, ({ mine, body }) => {
    const { action, id } = readFields(body, { action: oneOf(['add', 'delete'], 'add'), id: (value) => value });
    if (action === 'delete') {
      mine(habits).remove(id);
      return {};
    }
    const plan = readFields(body, { habit: needed(written), reasons: writtenList, steps: writtenList });
    return { habit: withDays(mine(habits).add({ ...plan, checkins: [] })) };
  }),
  post<{ habit: HabitPlan }>(`${path}/habits/:id/checkin`, ({ mine, param, body }) => {
    const plan = mine(habits).get(param('id'));
    const { day: given } = readFields(body, { day: needed(day) });
    const kept = ammanClock(nowIso()) < `${given} ${NIGHT_ENDS}` ? dayAfter(given, -1) : given;
    plan.checkins = [...new Set([...plan.checkins, kept])];
    return { habit: withDays(plan) };
  }),

  get<{ plan: DayPlan | null }>(`${path}/day-plan`, ({ mine, query }) => {
    const asked = day(query.get('day'), 'day') ?? ammanDay();
    return {
      plan:
        mine(plans)
          .all()
          .find((plan) => plan.day === asked) ?? null,
    };
  }),
  post<{ plan: DayPlan }>(`${path}/day-plan`, ({ mine, body }) => {
    const plan = readFields(body, { day: needed(day), items: writtenList });
    const earlier = mine(plans)
      .all()
      .find((one) => one.day === plan.day);
    return { plan: earlier ? Object.assign(earlier, plan) : mine(plans).add(plan) };
  }),
  post<DayGatherResult>(`${path}/day-plan/gather`, (asked) => {
    const date = readFields(asked.body, { day }).day ?? ammanDay();
    const open = asked.shared.all('task').filter(({ data }) => data.date === date && !data.done);
    return {
      gmail: unreadMail(asked),
      calendar: calendarOf(asked, date),
      tasks: open.map(({ data }) => textOf(data.title)),
    };
  }),

  get<{ imports: ImportCard[] }>(`${path}/imports`, ({ mine }) => ({ imports: mine(imports).all().reverse() })),
  post<{ import: ImportCard }>(`${path}/imports`, ({ mine, body }) => {
    const card = readFields(body, {
      source: written,
      title: written,
      content: written,
      fileId: optional(trimmed(128)),
      status: always('pending' as const),
    });
    if (card.fileId) mine(files).get(card.fileId);
    return { import: mine(imports).add(card) };
  }),
  post<{ import: ImportCard }>(`${path}/imports/:id`, ({ mine, param, body }) => {
    const { action } = readFields(body, { action: needed(oneOf(['approve', 'reject'], undefined)) });
    const card = mine(imports).get(param('id'));
    if (card.status !== 'pending') throw new Refusal(409, 'حُسمت هذه البطاقة من قبل', 'This card is already decided');
    return { import: Object.assign(card, { status: action === 'approve' ? 'approved' : 'rejected' }) };
  }),

  listing(copies),
  post<{ copy: SiteCopyRequest }>(copies.path, async (asked) => {
    const copy = asked.mine(copies.table).add(readFields(asked.body, copies.fields));
    await askApproval(asked, {
      action: 'skill.build',
      title: forReader(asked, {
        ar: `نسخ موقع: ${copy.title || copy.url}`,
        en: `Copy a website: ${copy.title || copy.url}`,
      }),
      summary: copy.url,
    });
    return { copy };
  }),

  get<Inbox>(`${path}/inbox`, ({ mine }) => ({ decisions: mine(decisions).all().reverse(), muted: mine(muted).all() })),
  post<{ decision: InboxDecision }>(`${path}/inbox/decisions`, ({ mine, body }) => {
    const decision = readFields(body, {
      sender: needed(written),
      subject: written,
      decision: needed(oneOf(['reply', 'later', 'archive', 'mute'], undefined)),
    });
    const isMuted = mine(muted)
      .all()
      .some(({ sender }) => sender === decision.sender);
    if (decision.decision === 'mute' && !isMuted) mine(muted).add({ sender: decision.sender });
    return { decision: mine(decisions).add(decision) };
  }),
  addingOrDeleting({
    table: muted,
    path: `${path}/inbox/muted`,
    item: 'muted',
    fields: { sender: needed(written) },
  }),
  post<InboxPreviewResult>(`${path}/inbox/preview`, (asked) =>
    unreadMail(
      asked,
      asked
        .mine(muted)
        .all()
        .map(({ sender }) => sender),
    ),
  ),
];

/** What the assistant may know from other tools: nothing that the user has not approved. */
export function approvedImports({ mine }: Pick<Asked, 'mine'>): string {
  return mine(imports)
    .all()
    .filter(({ status }) => status === 'approved')
    .map(({ title, content }) => [title, content].filter(Boolean).join(': '))
    .join('\n');
}

function withDays({ checkins, ...plan }: KeptHabit): HabitPlan {
  return { ...plan, checkinDays: checkins.length };
}
