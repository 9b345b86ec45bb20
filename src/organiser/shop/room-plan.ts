import { html } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { styleMap } from 'lit-html/directives/style-map.js';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { looseAmount, textField } from '../../shell/kit/form-fields';
import type { IconName } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { recordForm } from '../../shell/kit/record-form';
import { deleteButton, emptyNote, iconButton, listRow } from '../../shell/kit/rows';
import { type HomeRoom, type HomeRoomItem, homeRoomItem } from '../../store/records/shop';
import { oneForEach } from '../../util/one-for-each';
import { renderDockPanel } from '../dock';
import { addButton } from '../record-rows';
import { roomItems } from './lists';

/** How far one tap moves a piece, in percent of the plan. */
const STEP = 5;

/** Each room has its own: what was deleted from one must not stand in the next that is opened. */
const rowsOf = oneForEach((_room: HomeRoomItem['roomId']) => arrangedRows<HomeRoomItem>(renderDockPanel));

/** A room from above, and the pieces in it. */
export function shpRenderRoomPlan(room: HomeRoom) {
  const items = roomItems.records().filter(({ roomId }) => roomId === room.id);
  return html`<div class="opened">
    <div class="room-plan" role="img" aria-label=${`${room.name}: ${t('shpPlanLabel')}`}>${repeat(items, ({ id }) => id, box)}</div>
    ${rowsOf(room.id).view(items, itemRow, emptyNote(t('shpItemsEmpty')))}
    ${addButton('shpAddItem', () => shpRoomItemForm(room))}
  </div>`;
}

/** Left is left on the plan, in every language. A piece that a long name makes higher stays within the room. */
function box({ name, x, y, w, h }: HomeRoomItem) {
  const row = y > 50 ? { bottom: `${100 - y - h}%` } : { top: `${y}%` };
  const place = { left: `${x}%`, ...row, width: `${w}%`, height: `${h}%` };
  return html`<span style=${styleMap(place)}>${mixedText(name)}</span>`;
}

function itemRow(item: HomeRoomItem, left?: Left) {
  const { name, x, y, w, h } = item;
  const place = { x, y, w, h };
  // It takes many taps to cross the plan, and they come fast.
  const moveButton = (sign: IconName, label: string, dx: number, dy: number) =>
    iconButton(sign, `${label}: ${name}`, () => shpMoveRoomItem(item, dx, dy), { marks: { quick: '' } });
  return listRow({
    title: name,
    details: t('shpItemPlace').replace(/\{(\w)\}/g, (_, side: keyof typeof place) => String(place[side])),
    controls: html`<span class="moves" dir="ltr">
      ${moveButton('moveLeft', t('shpMoveLeft'), -STEP, 0)} ${moveButton('moveRight', t('shpMoveRight'), STEP, 0)}
      ${moveButton('moveUp', t('shpMoveUp'), 0, -STEP)} ${moveButton('moveDown', t('shpMoveDown'), 0, STEP)}
    </span>${deleteButton(name, () => {
      rowsOf(item.roomId).mayLeave(item, 'deleted');
      roomItems.remove(item);
    })}`,
    left,
  });
}

function shpMoveRoomItem(item: HomeRoomItem, dx: number, dy: number): void {
  roomItems.change(item, { x: item.x + dx, y: item.y + dy }, 'move');
}

function shpRoomItemForm(room: HomeRoom): void {
  const fields = {
    shName: textField('shpItemNamePh', { required: true, maxLength: homeRoomItem.limits.name }),
    shX: looseAmount('shpItemXPh'),
    shY: looseAmount('shpItemYPh'),
  };
  recordForm(
    'shpAddItem',
    fields,
    ({ shName, shX, shY }) => {
      roomItems.add({ roomId: room.id, name: shName, x: shX ?? 0, y: shY ?? 0 });
    },
    { about: room.id },
  );
}
