import { html, nothing } from 'lit-html';
import { looseAmount, textField } from '../../shell/kit/form-fields';
import { t } from '../../shell/kit/language';
import { recordForm } from '../../shell/kit/record-form';
import { facts } from '../../shell/kit/row-texts';
import { listRow } from '../../shell/kit/rows';
import { type HomeRoom, homeRoom } from '../../store/records/shop';
import { addButton, recordRows } from '../record-rows';
import { rooms } from './lists';
import { oneOpen } from './one-open';
import { shpRenderRoomPlan } from './room-plan';

const plan = oneOpen('shpTabRoom');
const roomRows = recordRows(rooms, 'shpRoomsEmpty', roomRow);

/** The rooms of the home, each seen from above. */
export function renderShpRoom() {
  return [
    html`<p class="note">${t('shpPlanLabel')}</p>`,
    html`<p class="meta">${t('shpPlanHint')}</p>`,
    roomRows(rooms.records()),
    addButton('shpAddRoom', shpRoomForm),
  ];
}

function roomRow(room: HomeRoom) {
  const { name, widthM, lengthM } = room;
  const size = widthM && lengthM ? html`<bdi dir="ltr">${widthM} × ${lengthM}</bdi>` : undefined;
  return html`
    ${listRow({ title: name, details: facts(size, t('shpPlanLabel')), controls: plan.button(room, name) })}
    ${plan.isOpen(room) ? shpRenderRoomPlan(room) : nothing}`;
}

function shpRoomForm(): void {
  const fields = {
    shName: textField('shpRoomNamePh', { required: true, maxLength: homeRoom.limits.name }),
    shWidth: looseAmount('shpRoomWidthPh'),
    shLength: looseAmount('shpRoomLengthPh'),
  };
  recordForm('shpAddRoom', fields, ({ shName, shWidth, shLength }) => {
    plan.open(rooms.add({ name: shName, widthM: shWidth, lengthM: shLength }));
  });
}
