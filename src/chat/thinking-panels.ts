/** The thinking panels that the user unfolded, for the life of the page. */
const open = new Set<string>();

export function isThinkingOpen(messageId: string): boolean {
  return open.has(messageId);
}

export function toggleThinking(messageId: string): void {
  if (!open.delete(messageId)) open.add(messageId);
}
