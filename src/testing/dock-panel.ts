import { type DockSection, setDock } from '../organiser/dock';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import type { TextKey } from '../shell/strings';
import { settled } from './settled';

/** Opens a form in a tab of a panel, and saves what is typed there. */
export async function fillIn(
  panel: DockSection,
  tab: TextKey,
  form: TextKey,
  typed: Record<string, string>,
): Promise<void> {
  setDock(panel);
  tap(tab);
  tap(form);
  for (const [name, text] of Object.entries(typed)) {
    (document.querySelector(`.modal [name=${name}]`) as HTMLInputElement).value = text;
  }
  document.querySelector<HTMLFormElement>('.modal form')?.requestSubmit();
  await settled();
}

/** Taps the panel's first button with that label. */
export function tap(label: TextKey): void {
  const buttons = [...byId('dockPanel').querySelectorAll('button')];
  const button = buttons.find(({ textContent }) => textContent.trim() === t(label));
  if (!button) throw new Error(`No button says ${t(label)}`);
  button.click();
}
