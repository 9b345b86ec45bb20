import { accountList } from '../../shell/kit/account/account-list';
import { onRedraw } from '../../shell/redraw';
import { redrawScreen } from '../../shell/screens';
import type { CustomButton } from '../../store/app-state';
import { state } from '../../store/live-state';
import { loadCustomButtons } from '../../store/stored/lists';
import { isFilled } from '../../util/text';
import { nowIso } from '../../util/time';
import { isValidButtonAction } from '../commands/button-action';

/** The user's own buttons, as the account lists them, and those that a guest made on this device. */
export const customButtons = accountList<CustomButton>({
  list: () => state.customButtons,
  replace(buttons) {
    state.customButtons = buttons;
  },
  localPrefix: 'cb-local-',
  pull: () => window.BexaroPlatform?.fetchCustomButtons(),
  clean: (rows) =>
    loadCustomButtons(rows)
      .filter(({ action }) => isValidButtonAction(action))
      .map(({ id, name, action, createdAt }) => ({
        id,
        name,
        action,
        createdAt: isFilled(createdAt) ? createdAt : nowIso(),
      })),
  isSame: isSameButton,
  redraw: redrawScreen,
});

onRedraw(customButtons.pullOnce);

export type NewButton = Pick<CustomButton, 'name' | 'action'>;

/** Gives whether the button is there. */
export async function createButton({ name, action }: NewButton): Promise<boolean> {
  const send = () => window.BexaroPlatform?.createCustomButton(name, action).then((reply) => reply?.button);
  const isThere = (await customButtons.create({ name, action, createdAt: nowIso() }, send)) !== undefined;
  // Of many it is the last in their line, beyond the edge.
  if (isThere) document.querySelector('#customButtonsStrip .chip:last-child')?.scrollIntoView({ block: 'nearest' });
  return isThere;
}

export function deleteButton(button: CustomButton): Promise<void> {
  return customButtons.remove(button, () => window.BexaroPlatform?.deleteCustomButton(button.id));
}

function isSameButton(one: NewButton, other: NewButton): boolean {
  return one.name === other.name && JSON.stringify(one.action) === JSON.stringify(other.action);
}
