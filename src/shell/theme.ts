import { state } from '../store/live-state';
import { guarded } from '../util/guard';

/** Colours the page, and the host's system bars with it, by the stored theme. */
export function applyTheme(): void {
  const theme = state.theme || 'dark';
  document.documentElement.dataset.theme = theme;
  const avatar = window.BexaroAvatarEngineInstance;
  if (avatar) {
    guarded(() => window.BexaroAvatarUI?.loadManifest());
    guarded(() => avatar.setDarkMode(theme === 'dark'));
  }
  guarded(() => window.BexaroNative?.setSystemBarsLight?.(theme === 'light'));
}
