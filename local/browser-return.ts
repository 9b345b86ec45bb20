const KEY = 'browser-return';

/** Brings what the browser comes back with to the app, as the host app does when its link is opened. */
export function receiveBrowserReturns(): void {
  const returns = new BroadcastChannel(KEY);
  returns.addEventListener('message', ({ data }) => {
    returns.postMessage('received');
    tellReturn(data);
  });
  // The app was closed meanwhile, and the link has opened it.
  const waiting = sessionStorage.getItem(KEY);
  sessionStorage.removeItem(KEY);
  if (waiting) window.addEventListener('load', () => tellReturn(JSON.parse(waiting)));
}

/** Tells when the user comes back from the browser by themselves. */
export function watchForReturn(): void {
  window.addEventListener('focus', resumed, { once: true });
}

function resumed(): void {
  tellReturn({ result: 'resumed' });
}

function tellReturn({ result = '', error = '', code = '' }): void {
  window.removeEventListener('focus', resumed);
  void window.BexaroBridge?.onGoogleOAuthReturn(result, error, code);
}
