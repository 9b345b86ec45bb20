import type { ChatMessage } from '../store/app-state';

type Part = (message: ChatMessage) => unknown;

/** Parts of a bubble that other modules draw, each in its place. */
export const bubbleParts: {
  /** The file or link that the message stands for. */
  attachment?: Part;
  /** How its upload fares. */
  upload?: Part;
} = {};
