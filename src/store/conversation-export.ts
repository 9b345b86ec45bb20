import { cut } from '../util/text';
import { todayNum } from '../util/time';
import type { ChatMessage, Conversation } from './app-state';
import { getConversation } from './conversations';
import { saveToDevice } from './save-to-device';

interface ExportFile {
  filename: string;
  mime: string;
  text: string;
}

const NAME_LENGTH = 60;
/** What no file name may hold; a title can also hold the line breaks of the message that gave it. */
const NOT_IN_NAMES = /[\\/:*?"<>|\p{Cc}]/gu;

const prefixes = new Map([
  ['user', 'أنت: '],
  ['bexaro', 'بكسارو: '],
]);

/** One conversation as a file: "json" can be imported again, everything else is a transcript to read. */
export function exportConversationText(id: unknown, format: unknown): ExportFile | null {
  const conversation = getConversation(id);
  if (!conversation) return null;
  const name = cut((conversation.title || 'bexaro-chat').replace(NOT_IN_NAMES, '-'), NAME_LENGTH);
  return format === 'json'
    ? { filename: `${name}.json`, mime: 'application/json', text: archive(conversation) }
    : { filename: `${name}.txt`, mime: 'text/plain;charset=utf-8', text: transcript(conversation) };
}

/** Saves the conversation's file on the device, and tells whether that worked. */
export async function exportConversation(id: unknown, format: unknown): Promise<boolean> {
  const file = exportConversationText(id, format);
  return file !== null && saveToDevice(file.filename, file.mime, file.text) === true;
}

function archive(conversation: Conversation): string {
  const file = { app: 'bexaro-vorla', version: 3, exportedAt: todayNum(), conversations: [conversation] };
  return JSON.stringify(file, null, 2);
}

function transcript({ title, updatedAt, createdAt, messages }: Conversation): string {
  return [
    `بكسارو فورلا — ${title || 'محادثة'}`,
    `التاريخ: ${updatedAt || createdAt || ''}`,
    '',
    messageLines(messages),
  ].join('\n');
}

/** Who said what, a line for each message. */
export function messageLines(messages: ChatMessage[]): string {
  return messages.map(({ role, text }) => `${prefixes.get(role) ?? ''}${text ?? ''}`).join('\n');
}
