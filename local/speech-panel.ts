/**
 * Takes the payloads of a simulated speech recogniser, which a form at the top of the page
 * produces. Typing sends the whole text so far as a partial result, and a submit sends the end of
 * speech and then the final text. The other buttons end the session with an error code, or with no
 * payload at all. One panel at most is open, held in a module variable, so opening a new one
 * removes the old.
 */
type Answer = (payload: { type: string; text?: string; error?: string }) => void;

let panel: HTMLElement | undefined;

/** Stands in for the phone's speech recogniser: what is typed into it counts as said. */
export function openSpeechPanel(langTag: string, answer: Answer): void {
  closeSpeechPanel();
  const form = document.createElement('form');
  form.id = 'localRecogniser';
  form.ariaLabel = 'Simulated recogniser';
  form.dir = 'ltr';
  form.style.cssText =
    'position:fixed;inset:0 0 auto;z-index:40;display:flex;flex-wrap:wrap;gap:6px;padding:8px;background:#fffbe6;color:#222;font:14px/1.4 system-ui';
  const title = document.createElement('b');
  title.textContent = `Simulated recogniser · مُحاكي التعرّف — ${langTag}`;
  title.style.inlineSize = '100%';
  const input = document.createElement('input');
  input.ariaLabel = 'What is said';
  input.dir = 'auto';
  input.style.cssText = 'flex:1 1 100%;min-block-size:36px;background:#fff;color:#222';
  input.addEventListener('input', () => answer({ type: 'partial', text: input.value }));

  const end = (...payloads: Parameters<Answer>[0][]) => {
    // Closed before the payloads go out, so a callback that opens a new panel does not lose it
    // again.
    closeSpeechPanel();
    payloads.forEach(answer);
  };
  form.addEventListener('submit', (event) => {
    // Without this the browser would submit the form and load the page anew.
    event.preventDefault();
    end({ type: 'end-of-speech' }, { type: 'final', text: input.value });
  });
  form.append(
    title,
    input,
    button('Refuse', () => end({ type: 'error', error: 'ERROR_INSUFFICIENT_PERMISSIONS' })),
    button('No such language', () => end({ type: 'error', error: 'ERROR_LANGUAGE_UNAVAILABLE' })),
    button('Silence', () => end({ type: 'error', error: 'ERROR_SPEECH_TIMEOUT' })),
    button('No answer', closeSpeechPanel),
  );
  document.body.append(form);
  panel = form;
  input.focus();
}

export function closeSpeechPanel(): void {
  // With no panel open this does nothing, so it can be called at any time.
  panel?.remove();
  panel = undefined;
}

function button(label: string, run: () => void): HTMLButtonElement {
  // A button in a form submits by default, which would send a final text as well.
  const made = Object.assign(document.createElement('button'), { type: 'button', textContent: label });
  made.style.cssText = 'padding:6px 10px;border:1px solid #888;border-radius:6px';
  made.addEventListener('click', run);
  return made;
}
