/*
 * Splits a typed command into a button's name and its action. Undefined means the text is no such
 * command, while an error means it is one but cannot be carried out.
 */
import type { CustomButton } from '../../store/app-state';
import { anySpelling } from '../../util/spelling';
import { fromFirstWord } from '../../util/text';
import { parseButtonAction } from './button-action';

const NAME_LENGTH = 40;
const COMMAND = new RegExp(`^(?:${anySpelling('أضف زر').source}|add button)\\s*:\\s*(\\S.*)$`, 'isu');

type Asked = Pick<CustomButton, 'name' | 'action'> | { error: 'usage' | 'unknown-action' };

/** Reads "add button: name — action"; nothing when the text is something else. */
export function parseAddButtonCommand(text: string): Asked | undefined {
  const [, rest] = COMMAND.exec(fromFirstWord(text)) ?? [];
  if (!rest) return undefined;
  const byDash = rest.split(/[—–]/);
  // A plain hyphen divides only with spaces around it and where no long dash stands, so "e-mail"
  // stays whole.
  const parts = byDash.length > 1 ? byDash : rest.split(/\s+-\s+/);
  const name = (parts[0] ?? '').trim();
  // Later dashes belong to the action and come back as a bare "—".
  const wanted = parts.slice(1).join('—').trim();
  if (!name || !wanted || name.length > NAME_LENGTH) return { error: 'usage' };
  const action = parseButtonAction(wanted);
  return action ? { name, action } : { error: 'unknown-action' };
}
