import { html, nothing } from 'lit-html';
import { act } from '../../shell/kit/account/act';
import { busy } from '../../shell/kit/busy';
import { confirmDialog } from '../../shell/kit/dialogs';
import { t } from '../../shell/kit/language';
import { mixedText, ownSentence } from '../../shell/kit/mixed-text';
import { emptyList, failureNote } from '../../shell/kit/remote-view';
import { iconButton, rowList } from '../../shell/kit/rows';
import { rooms } from '../../shell/rooms';
import { redrawScreen } from '../../shell/screens';
import type { CustomButton } from '../../store/app-state';
import { isGuest } from '../../store/roles';
import { describeButtonAction } from '../commands/button-action';
import { customButtons, deleteButton } from './custom-buttons';
import { runCustomButton } from './run';

const task = busy(redrawScreen);

rooms.buttons.onOpen = customButtons.pullOnce;
rooms.buttons.content = () => {
  const buttons = customButtons.entries();
  return html`
    <p class="note note-box">${t('myButtonsIntro')}</p>
    ${isGuest() ? html`<p class="note note-box">${t('myButtonsGuestNote')}</p>` : nothing}
    <div id="myButtonsList">${buttons.length ? rowList(buttons, buttonRow) : emptyList(customButtons, t('myButtonsEmpty'), 'myButtonsLoadFailed')}</div>
    ${
      buttons.length && customButtons.hasFailed()
        ? failureNote(t('myButtonsLoadFailed'), { load: customButtons.pull, redraw: redrawScreen })
        : nothing
    }`;
};

function buttonRow(button: CustomButton) {
  const action = describeButtonAction(button.action);
  const running = task.isRunning(button.id);
  return html`<div class="row list-row ${running ? 'leaving' : ''}" data-my-button=${button.id}>
    <button class="grow lr-t ghost" @click=${() => runCustomButton(button)}>
      <b>${mixedText(button.name)}</b><span class="meta sub">${ownSentence(action)}</span>
    </button>
    ${iconButton('trash', `${t('del')}: ${button.name}`, () => askToDelete(button), { running })}
  </div>`;
}

async function askToDelete(button: CustomButton): Promise<void> {
  if (task.isRunning(button.id)) return;
  if (!(await confirmDialog(t('confirmTitle'), t('btnDeleteConfirm'), t('del'), 'danger'))) return;
  await act(task, {
    key: button.id,
    send: () => deleteButton(button),
    done: 'myButtonsDeleted',
    failed: 'myButtonsDeleteFailed',
  });
}
