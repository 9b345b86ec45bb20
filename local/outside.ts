import { trapBackButton } from './back-button';
import { receiveBrowserReturns } from './browser-return';
import { host } from './host';
import { model } from './model';

// What the phone gives the page before its own script runs.
window.BexaroNative = host;
window.BexaroModel = model;
trapBackButton();
receiveBrowserReturns();
window.addEventListener('load', () => window.BexaroPlatform?.refreshSessionAsync());
