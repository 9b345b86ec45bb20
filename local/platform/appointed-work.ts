import type { Assistant } from './assistant/assistant';
import { withMailbox } from './assistant/out-of-reach';
import { acts } from './features/approvals';
import { goOnWith } from './features/experts';
import { knownToExpert } from './known-of-user';
import { languageOf } from './language-of';
import { Refusal } from './refusal';
import { askUser } from './turns';

/** An expert with a task of their own gets it answered like a queued one, once the user has approved it. */
export function letExpertsWork(assistant: Assistant): void {
  acts['expert.appoint'] = async (asked, approval) => {
    const command = approval.summary;
    const lang = languageOf(command);
    const question = { command, lang, isTask: true, history: [], ...knownToExpert(asked, '') };
    const answer = withMailbox(assistant(question, ''), asked, question);
    const reply = answer.reply ?? (await answer.compose?.());
    if (!reply) throw new Refusal(422, answer.error ?? { ar: 'لم يصل رد.', en: 'There was no answer.' }[lang]);
    const [next] = await askUser(asked, answer);
    if (next) goOnWith(asked, approval, next);
    return reply.reply;
  };
}
