import type { published as platform } from './platform';
import type { HostApp } from './platform/host-app';
import type { published as store } from './store';
import type { addressing } from './store/addressing';

declare global {
  /**
   * The objects that the page's modules publish for the host app, the model component and tools, and the two that come
   * from outside. What may be missing at run time is looked up here at the moment of the call.
   */
  interface Window {
    BexaroStore: typeof store;
    BexaroAddressing: typeof addressing;
    BEXARO_APP_VERSION: string;
    BexaroPlatform?: typeof platform;
    /** The phone's host app. */
    BexaroNative?: HostApp;
  }
}
