import { accountList } from '../../shell/kit/account-list';
import { onRedraw } from '../../shell/redraw';
import { redrawScreen } from '../../shell/screens';
import { accountMark } from '../../store/account';
import type { CustomButton } from '../../store/app-state';
import { state } from '../../store/live-state';
import { isGuest } from '../../store/roles';
import { loadCustomButtons } from '../../store/stored/lists';
import { isRecord } from '../../util/record';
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

/** Makes a button: for a guest on the device, else on the account first. Gives whether it is there. */
export async function createButton(button: NewButton): Promise<boolean> {
  if (isGuest()) {
    customButtons.add({ id: localId(), ...button, createdAt: nowIso() });
    return true;
  }
  const sameAccount = accountMark();
  try {
    const made = (await window.BexaroPlatform?.createCustomButton(button.name, button.action))?.button;
    if (!isFilled(made?.id) || !sameAccount()) return false;
    const { id, name, action, createdAt } = made;
    customButtons.add({
      id,
      name: name || button.name,
      action: action ?? button.action,
      createdAt: createdAt || nowIso(),
    });
    return true;
  } catch (error) {
    if (isRefused(error) || !sameAccount()) return false;
    // The answer was lost, and the button may have been made all the same.
    return (await customButtons.pull()) && customButtons.entries().some((known) => isSameButton(known, button));
  }
}

/** One that the account no longer has is deleted too. */
export async function deleteButton(button: CustomButton): Promise<void> {
  if (!customButtons.isLocal(button)) {
    const request = window.BexaroPlatform?.deleteCustomButton(button.id);
    if (!request) throw new Error('No platform client');
    await request.catch((error: unknown) => {
      if (!isRecord(error) || error.status !== 404) throw error;
    });
  }
  customButtons.drop(button.id);
}

function isSameButton(one: NewButton, other: NewButton): boolean {
  return one.name === other.name && JSON.stringify(one.action) === JSON.stringify(other.action);
}

function isRefused(error: unknown): boolean {
  return isRecord(error) && Number(error.status) >= 400;
}

function localId(): string {
  const random = Math.floor(Math.random() * 1_000_000);
  return ['cb-local', Date.now().toString(36), random.toString(36)].join('-');
}
