import { tooLong } from '../shell/kit/field';
import { label } from '../shell/kit/label';
import { t, type Wording } from '../shell/kit/language';
import { formatFileSize } from '../util/file-size';
import { mailLink } from '../util/mail-link';
import { CATEGORY_TEXTS, type SupportTicket, TEXT_LENGTH, TITLE_LENGTH } from './ticket-record';
import { draftTicket, type TicketInput } from './tickets';

export interface MessageOptions {
  /** A reply carries its own text, anything else the ticket's. */
  kind?: 'new' | 'reply';
  text?: string;
}

/** A ticket, or a reply to it, as the platform's chat gets it. The reference in it finds it again. */
export function buildSupportMessage(ticket: SupportTicket, options: MessageOptions = {}): string {
  return [
    `[دعم بكسارو فورلا] تذكرة ${ticket.ref}`,
    `الفئة: ${label(CATEGORY_TEXTS, ticket.category)}`,
    `العنوان: ${ticket.title}`,
    ownText(ticket, options),
    ...attachmentLines(ticket),
    `الحالة المحلية للتذكرة: ${ticket.status} — هذه رسالة دعم من داخل تطبيق بكسارو فورلا.`,
  ].join('\n');
}

/** The part of a message that only this one has. */
export function ownText({ body }: SupportTicket, { kind, text = '' }: MessageOptions): string {
  return kind === 'reply' ? `رد إضافي من المستخدم:\n${text}` : `نص التذكرة:\n${body}`;
}

/** What is wrong with a new ticket that would lose its end, here or on its way. */
export function excessOf(input: TicketInput): { title?: Wording | undefined; body?: Wording | undefined } {
  const ticket = draftTicket(input, 'KQ-00000000-0000');
  const [title, body] = [String(input.title).trim(), String(input.body).trim()];
  return {
    title: tooLong(title, TITLE_LENGTH),
    body: tooLong(body, ticket ? roomFor(ticket.body, buildSupportMessage(ticket)) : TEXT_LENGTH),
  };
}

export function excessOfReply(ticket: SupportTicket, text: string): Wording | undefined {
  return tooLong(text, roomFor(text, buildSupportMessage(ticket, { kind: 'reply', text })));
}

/** How long a text may be so that its whole message arrives. */
function roomFor({ length }: string, message: string): number {
  const { chars = message.length } = window.BexaroPlatform?.previewCommand?.(message) ?? {};
  return Math.min(TEXT_LENGTH, Math.max(0, length - (message.length - chars)));
}

/** The same by mail, for when the platform can't be reached. */
export function mailtoFor({ ref, title, body, attachments }: SupportTicket): string {
  const files = attachments.map(({ name, size }) => `${name} (${formatFileSize(size)})`);
  const lines = [body, '', t('supMailNoteBody')];
  if (files.length) lines.push(`${t('supAttach')}: ${files.join('، ')}`);
  return mailLink(`Bexaro Vorla — ${ref} — ${title}`, lines.join('\n'));
}

function attachmentLines({ attachments }: SupportTicket): string[] {
  if (attachments.length === 0) return [];
  return [
    'المرفقات (الأسماء والأحجام فقط — الملف نفسه يبقى على الجهاز، القناة نصية ولم يُرفَع أي ملف):',
    ...attachments.map(
      ({ name, size, type }) => `- ${name} (${[formatFileSize(size), type].filter(Boolean).join('، ')})`,
    ),
  ];
}
