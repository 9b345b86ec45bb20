import { byId } from '../shell/kit/page';

export function composerInput(): HTMLTextAreaElement {
  return byId('composerInput') as HTMLTextAreaElement;
}

export function setSendBtnEnabled(on: boolean): void {
  const button = byId('sendBtn') as HTMLButtonElement;
  // A button that is disabled loses the focus, and whoever goes by keys would begin anew at the top of the page.
  if (!on && document.activeElement === button) composerInput().focus();
  button.disabled = !on;
  if (on) button.removeAttribute('aria-disabled');
  else button.setAttribute('aria-disabled', 'true');
}
