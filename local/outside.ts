import { trapBackButton } from './back-button';
import { host } from './host';
import { model } from './model';

// What the phone gives the page before its own script runs.
window.BexaroNative = host;
window.BexaroModel = model;
trapBackButton();
window.addEventListener('load', () => window.BexaroPlatform?.refreshSessionAsync());
