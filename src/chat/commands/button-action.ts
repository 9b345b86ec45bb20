import { t } from '../../shell/kit/language';
import { rooms } from '../../shell/rooms';
import type { CustomButton } from '../../store/app-state';
import { anySpelling } from '../../util/spelling';
import { fromFirstWord } from '../../util/text';
import { CUSTOM_BUTTON_ROOM_IDS, roomNamed } from './room-names';

type ButtonAction = CustomButton['action'];

const GUIDE_WORDS = ['الدليل', 'افتح الدليل', 'open the guide', 'open guide', 'guide'];
const OPEN = new RegExp(`^(?:${anySpelling('افتح غرفة').source}|افتح|open room|open)\\s*:?\\s*(\\S.*)$`, 'isu');
const SEND = /^(?:أرسل|ارسل|send)\s*:?\s*(\S.*)$/s;

/** What a button is to do, from the words that ask for it; nothing when it is none of the three things. */
export function parseButtonAction(text: string): ButtonAction | undefined {
  const words = fromFirstWord(text);
  if (GUIDE_WORDS.includes(words.toLowerCase())) return { kind: 'guide' };
  const roomId = roomNamed(roomAskedFor(words) ?? words);
  if (roomId) return { kind: 'room', roomId };
  const [, message] = SEND.exec(words) ?? [];
  return message ? { kind: 'send', text: message } : undefined;
}

/** What stands after "open"; nothing when the text does not begin so. */
export function roomAskedFor(text: string): string | undefined {
  return OPEN.exec(fromFirstWord(text))?.[1];
}

export function isValidButtonAction(action: ButtonAction): boolean {
  return action.kind !== 'room' || CUSTOM_BUTTON_ROOM_IDS.some((id) => id === action.roomId);
}

/** The action in words for the user. */
export function describeButtonAction(action: ButtonAction): string {
  if (action.kind === 'guide') return t('btnActionGuide');
  if (action.kind === 'send') return `${t('btnActionSend')}: «${action.text}»`;
  const room = CUSTOM_BUTTON_ROOM_IDS.find((id) => id === action.roomId);
  return `${t('btnActionRoom')} ${room ? t(rooms[room].title) : action.roomId}`;
}
