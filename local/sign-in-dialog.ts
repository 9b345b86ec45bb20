/*
 * Shows a modal form that signs in to the platform with an e-mail and a password. A submit sends
 * them to the login endpoint and has the page's platform client refresh its session. The outcome
 * comes back as a text: an empty one closes the dialog, any other stays in the alert line for
 * another try.
 */
import { platformOrigin } from './platform-origin';

/** The host app's own sign-in dialog. */
export function showSignIn(): void {
  const dialog = document.createElement('dialog');
  const form = document.createElement('form');
  form.style.cssText = 'display: grid; gap: 12px';
  const email = input('email');
  const password = input('password');
  const note = document.createElement('p');
  note.role = 'alert';
  const button = Object.assign(document.createElement('button'), { textContent: 'دخول · Sign in' });
  form.append(email, password, button, note);
  dialog.append(form);
  document.body.append(dialog);

  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    // Keeps a second submit from starting while the first is under way.
    button.disabled = true;
    note.textContent = await signIn(email.value, password.value);
    button.disabled = false;
    if (!note.textContent) dialog.close();
  });
  // Escape closes a modal dialog too, so the element is removed on the event and not after a
  // successful sign-in.
  dialog.addEventListener('close', () => dialog.remove());
  dialog.showModal();
}

/** Resolves what went wrong, or an empty text. */
async function signIn(email: string, password: string): Promise<string> {
  try {
    const response = await fetch(`${platformOrigin()}/api/auth/login`, {
      method: 'POST',
      credentials: 'include',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ email, password }),
    });
    // A refusal whose body is not JSON throws here and ends in the catch below.
    if (!response.ok) return (await response.json()).error;
    // Awaited, so the dialog closes only after the refresh is over.
    await window.BexaroPlatform?.refreshSessionAsync();
    return '';
  } catch {
    return 'تعذّر الاتصال · No connection';
  }
}

function input(type: 'email' | 'password'): HTMLInputElement {
  const field = document.createElement('input');
  const label = type === 'email' ? 'البريد · E-mail' : 'كلمة السر · Password';
  return Object.assign(field, { type, required: true, placeholder: label, ariaLabel: label });
}
