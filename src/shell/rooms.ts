import { html, nothing } from 'lit-html';
import { anewFor } from './kit/anew-for';
import { type IconName, icon } from './kit/icon';
import { t, textIfAny } from './kit/language';
import { emptyNote } from './kit/rows';
import { noteOpened } from './kit/toast';
import { screens, showScreen } from './screens';
import type { TextKey } from './strings';

interface Room {
  title: TextKey;
  /** The second line of the room's tile in the house; a room without one has no tile. */
  sub?: TextKey;
  icon?: IconName;
  /** Holds several forms, which then open one by one. */
  hasManyForms?: true;
  /** What must happen at each opening, but not at each redraw. */
  onOpen?: () => void;
  /** What the room holds. Until its owner fills it in, the room says that it is planned. */
  content?: () => unknown;
}

/** All rooms; those with a tile stand in the house in this order. */
const table = {
  account: { title: 'account', sub: 'accountSub', icon: 'account', hasManyForms: true },
  usage: { title: 'usage', sub: 'usageSub', icon: 'usage' },
  memory: { title: 'memoryRoom', sub: 'memorySub', icon: 'memory' },
  summary: { title: 'summaryRoom', sub: 'summarySub', icon: 'daily' },
  instructions: { title: 'instructionsRoom', sub: 'instructionsSub', icon: 'pen' },
  workshop: { title: 'workshop', sub: 'workshopSub', icon: 'workshop' },
  guide: { title: 'guide', sub: 'guideSub', icon: 'guide' },
  apps: { title: 'appsGate', sub: 'appsSub', icon: 'apps' },
  notebook: { title: 'notebookRoom', sub: 'notebookRoomSub', icon: 'notebook' },
  voice: { title: 'voiceRoom', sub: 'voiceSub', icon: 'listen' },
  access: { title: 'accessRoom', sub: 'accessSub', icon: 'access' },
  alerts: { title: 'alertsRoom', sub: 'alertsSub', icon: 'alerts' },
  device: { title: 'deviceRoom', sub: 'deviceSub', icon: 'device' },
  model: { title: 'modelRoom', sub: 'modelSub', icon: 'model' },
  privacy: { title: 'privacyRoom', sub: 'privacySub', icon: 'privacy' },
  publicReview: { title: 'publicReviewTitle', sub: 'publicReviewIntro', icon: 'public' },
  support: { title: 'supportRoom', sub: 'supportSub', icon: 'support' },
  sign: { title: 'signRoom' },
  buttons: { title: 'myButtons' },
  automations: { title: 'automations' },
  worklog: { title: 'worklogRoom' },
  daily: { title: 'dailyRoom', hasManyForms: true },
  play: { title: 'playRoom', hasManyForms: true },
  travel: { title: 'trvRoom', hasManyForms: true },
  kidsAppointments: { title: 'kidsApptTitle' },
  attendance: { title: 'attTitle', hasManyForms: true },
  designs: { title: 'designsTitle' },
  appsBySize: { title: 'appsBySizeTitle' },
} satisfies Record<string, Room>;

export type RoomId = keyof typeof table;
export const rooms: Record<RoomId, Room> = table;

/** The room that the room screen shows. */
export let currentRoom: RoomId | undefined;

/** Opens a room; an id that no room has changes nothing. */
export function openRoom(id: string): void {
  if (!Object.hasOwn(rooms, id)) return;
  currentRoom = id as RoomId;
  showScreen('room');
  noteOpened(`room ${id}`);
}

screens.room.title = () => t(currentRoom ? rooms[currentRoom].title : 'house');
screens.room.onOpen = () => {
  if (currentRoom) rooms[currentRoom].onOpen?.();
};
screens.room.hasManyForms = () => currentRoom !== undefined && rooms[currentRoom].hasManyForms === true;
screens.room.content = () => {
  if (!currentRoom) return nothing;
  const { title, content } = rooms[currentRoom];
  const about = textIfAny(`roomAbout_${currentRoom}`);
  const toHouse = () => showScreen('settings');
  return html`
    <button id="roomCrumb" class="quiet" aria-label="${t('roomBack')}: ${t(title)}" @click=${toHouse}>
      <span>${t('house')} ${icon('forward', 'flip sign')} ${t(title)}</span>
    </button>
    <p id="roomAbout" class="meta" ?hidden=${!about}>${about}</p>
    <div id="roomBody">${anewFor(currentRoom, content ? content() : emptyNote(t('blockedUnbuiltWhen')))}</div>`;
};
