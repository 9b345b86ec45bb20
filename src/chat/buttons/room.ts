import { html, nothing } from 'lit-html';
import { act } from '../../shell/kit/account/act';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { ownSentence } from '../../shell/kit/mixed-text';
import { emptyList, failureNote } from '../../shell/kit/remote-view';
import { iconButton, listRow } from '../../shell/kit/rows';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import type { CustomButton } from '../../store/app-state';
import { isGuest } from '../../store/roles';
import { describeButtonAction } from '../commands/button-action';
import { customButtons, deleteButton } from './custom-buttons';
import { runCustomButton } from './run';

const task = busy(redrawScreen);
const rows = arrangedRows<CustomButton>(redrawScreen);

rooms.buttons.onOpen = customButtons.pullOnce;
rooms.buttons.content = () => {
  const buttons = customButtons.entries();
  return html`
    <p class="note note-box">${t('myButtonsIntro')}</p>
    ${isGuest() ? html`<p class="note note-box">${t('myButtonsGuestNote')}</p>` : nothing}
    <div id="myButtonsList">${rows.view(buttons, buttonRow, emptyList(customButtons, t('myButtonsEmpty'), 'myButtonsLoadFailed'))}</div>
    ${
      buttons.length && customButtons.hasFailed()
        ? failureNote(t('myButtonsLoadFailed'), { load: customButtons.pull, redraw: redrawScreen })
        : nothing
    }`;
};

function buttonRow(button: CustomButton, left?: Left) {
  const running = task.isRunning(button.id);
  return listRow({
    title: button.name,
    details: ownSentence(describeButtonAction(button.action)),
    controls: iconButton('trash', `${t('del')}: ${button.name}`, () => askToDelete(button), { running }),
    marks: { 'my-button': button.id },
    onTap: () => runCustomButton(button),
    isLeaving: running,
    left,
  });
}

async function askToDelete(button: CustomButton): Promise<void> {
  if (task.isRunning(button.id)) return;
  if (!(await confirmDialog(t('confirmTitle'), t('btnDeleteConfirm'), t('del'), 'danger'))) return;
  rows.mayLeave(button, 'deleted');
  await act(task, {
    key: button.id,
    send: () => deleteButton(button),
    done: 'myButtonsDeleted',
    failed: 'myButtonsDeleteFailed',
  });
}
