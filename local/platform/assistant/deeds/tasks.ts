import type { UserTask } from '../../../../src/platform/endpoints/tasks';
import { ammanDay, utcDay } from '../../../../src/util/time';
import { dayAfter } from '../../days';
import type { Texts, Told } from '../told';
import { type Deed, offerOf, wish } from './deed';
import type { Hands } from './hands';
import { meantBy } from './reading/names';
import { isSame, wordsOf } from './reading/words';
import { dayInWords, inARow, say, tellAll } from './wording';

const PATH = '/api/vorla/user-tasks';

const title = { type: 'string', description: 'what is to be done, in the words of the user' } as const;

export const addTask: Deed<{ title: string; day?: string }> = {
  name: 'task_add',
  about: 'Puts a task on the list of tasks, with the day on which it is due.',
  takes: { title, day: { type: 'string', format: 'date', description: 'when it is due', optional: true } },
  sentence: ({ title, day }) =>
    say('أضف مهمة {on}: {title}', 'Add a task {on}: {title}', {
      title,
      on: day ? forDay(day) : { ar: 'بلا يوم', en: 'without a day' },
    }),
  async carryOut({ hands }, given) {
    const { title, day = '' } = given;
    const { task } = await hands.change<{ task: UserTask }>('POST', PATH, { title, date: day });
    return {
      result: say('أضفت إلى مهامك: {task}.', 'I added to your tasks: {task}.', { task: withDay(task) }),
      receipts: [{ deed: 'task_add', id: task.id, name: title, given }],
    };
  },
  takeBack: (hands, { id }) => hands.change('DELETE', `${PATH}/${id}`),
};

export const finishTask: Deed<{ title: string }> = {
  name: 'task_done',
  about: 'Marks a task as done.',
  takes: { title: { ...title, description: 'the title of the open task' } },
  sentence: ({ title }) => ({ ar: `أنجزت مهمة ${title}`, en: `I finished the task ${title}` }),
  async carryOut({ hands }, { title }) {
    const open = await openOnes(hands);
    // Of two with the same title the earlier one.
    const similar = meantBy(wordsOf(title), open, (one) => one.title);
    const task = open.find((one) => isSame(one.title, title)) ?? (similar.length === 1 ? similar[0] : undefined);
    if (!task) return notFound(title, similar);
    await hands.change('PATCH', `${PATH}/${task.id}`, { done: true, doneAt: utcDay() });
    return {
      result: say('أحسنت! أنجزت: {task}.', 'Well done! Finished: {task}.', { task: withDay(task) }),
      receipts: [{ deed: 'task_done', id: task.id, name: task.title, given: { title: task.title } }],
    };
  },
  takeBack: (hands, { id }) => hands.change('PATCH', `${PATH}/${id}`, { done: false, doneAt: null }),
};

export const readTasks: Deed<Record<never, never>> = {
  name: 'tasks_open',
  about: 'Tells which tasks are open.',
  takes: {},
  sentence: () => ({ ar: 'ما مهامي؟', en: 'What are my tasks?' }),
  async carryOut({ hands }) {
    const open = await openOnes(hands);
    const more = open.length - MOST_TOLD;
    return tellAll(
      open.slice(0, MOST_TOLD).map(withDay),
      { ar: 'لا مهام مفتوحة عندك.', en: 'You have no open tasks.' },
      { ar: 'مهامك', en: 'Your tasks' },
      more > 0 ? say('و{more} غيرها في غرفة المهام.', 'and {more} more in the room “Tasks”.', { more }) : undefined,
    );
  },
  forGuest: () => onThePhone,
};

/** What a guest has written down is nowhere else. */
export const onThePhone: Told = {
  words: {
    ar: 'مهامك ومواعيدك محفوظة على هاتفك وحده، وتجدها في التطبيق. سجّل الدخول، فأقرأها لك.',
    en: 'Your tasks and appointments are on your phone alone, and you find them in the app. Sign in, and I read them to you.',
  },
};

const MOST_TOLD = 10;
const MOST_OFFERED = 3;

/** By the day on which they are due; those without one come last. */
async function openOnes(hands: Hands): Promise<UserTask[]> {
  const { tasks } = await hands.read<{ tasks: UserTask[] }>(PATH);
  return tasks.filter(({ done }) => !done).sort((one, other) => (one.date || 'z').localeCompare(other.date || 'z'));
}

function notFound(title: string, like: UserTask[]): Told {
  return {
    words: like.length
      ? { ar: 'أي مهمة أنجزت؟', en: 'Which task did you finish?' }
      : { ar: `لا مهمة مفتوحة عندك باسم «${title}».`, en: `You have no open task “${title}”.` },
    offers: like.slice(0, MOST_OFFERED).map(({ title }) => offerOf(wish(finishTask, { title }))),
  };
}

function withDay({ title, date }: Pick<UserTask, 'title' | 'date'>): Texts {
  return say('{title}{on}', '{title}{on}', { title, on: date && inARow([' (', dayInWords(date), ')'], '') });
}

/** «لليوم», «لغداً الاثنين», «ليوم الأحد 10/1». */
function forDay(day: string): Texts {
  const { ar, en } = dayInWords(day);
  const isNear = day <= dayAfter(ammanDay(), 1);
  return { ar: isNear ? `ل${ar}`.replace('لال', 'لل') : `ليوم ${ar}`, en: `for ${en}` };
}
