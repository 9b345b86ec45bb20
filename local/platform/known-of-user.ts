/*
 * Gathers what the assistant or an expert is told about the user, read from the records at each
 * call. The assistant gets the remembered cards, the dialect and up to 20 open tasks; an expert
 * gets none of these, even when allowed.
 */
import type { KnownOfUser } from './assistant/question';
import type { Asked } from './feature';
import { approvedImports } from './features/daily-life';
import { expertsMayKnow } from './features/experts';
import { rememberedCards } from './features/memory';
import { dialectOf, professionOf, workHoursOf } from './features/profile';
import { openTasks } from './features/tasks';

type Asking = Pick<Asked, 'account' | 'mine' | 'my' | 'shared'>;

const MOST_TASKS = 20;

/** What the assistant goes by when it answers. */
export function knownToAssistant(asking: Asking, instructions: string): KnownOfUser {
  const { name, businessName } = asking.account;
  return {
    instructions,
    name,
    businessName,
    workHours: workHoursOf(asking),
    dialect: dialectOf(asking),
    profession: professionOf(asking),
    cards: rememberedCards(asking),
    imports: approvedImports(asking),
    tasks: openTasks(asking, MOST_TASKS),
  };
}

/** What an expert goes by: nothing of the user until they allow it. */
export function knownToExpert(asking: Asking, instructions: string): KnownOfUser {
  // Without permission the instructions are withheld too, since they may tell about the user.
  if (!expertsMayKnow(asking)) return { instructions: '' };
  const { name, businessName } = asking.account;
  // Empty parts are left out, so a user without a business gets just the name, with no comma after
  // it.
  const profile = `ملف المستخدم: ${[name, businessName].filter(Boolean).join('، ')}.`;
  return {
    instructions,
    name,
    businessName,
    workHours: workHoursOf(asking),
    profession: professionOf(asking),
    cards: [profile],
    imports: approvedImports(asking),
  };
}
