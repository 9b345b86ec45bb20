import { html, nothing } from 'lit-html';
import { rooms } from '../../../shell/rooms';
import { isGuest } from '../../../store/roles';
import { accountCards } from './account-cards';
import { bringTogether } from './account-memory';
import { deviceMemory } from './device-memory';
import { doubleCards } from './doubles';
import { habits } from './habits';

const ofAccount = [accountCards, doubleCards, habits];

/** What the assistant remembers of the user: on the account, and on this device. */
rooms.memory.content = () => html`${isGuest() ? nothing : ofAccount.map((part) => part.view())}${deviceMemory()}`;

rooms.memory.onOpen = () => {
  if (isGuest()) return;
  void bringTogether();
  void accountCards.load();
  void habits.load();
};
