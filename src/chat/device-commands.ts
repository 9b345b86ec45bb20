import type { ChatMessage, Conversation } from '../store/app-state';

/** Takes a message when it knows what to do with it, and answers in the conversation itself. */
type DeviceCommand = (message: ChatMessage, conversation: Conversation) => boolean;

/** What the device answers without the assistant, in the order of asking. Their owners fill them in. */
export const deviceCommands: Record<'addButton' | 'automation' | 'openRoom' | 'tired', DeviceCommand> = {
  addButton: () => false,
  automation: () => false,
  openRoom: () => false,
  tired: () => false,
};

export function isTakenByDevice(message: ChatMessage, conversation: Conversation): boolean {
  return Object.values(deviceCommands).some((command) => command(message, conversation));
}
