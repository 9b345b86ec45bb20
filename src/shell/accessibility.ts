import { state } from '../store/live-state';
import { oneOf } from '../util/text';

/** Puts the stored text size, contrast and motion into force. */
export function applyAccessibility(): void {
  const root = document.documentElement;
  const { fontScale, highContrast, reducedMotion, accessMode } = state.settings;
  root.dataset.fontScale = String(oneOf(fontScale, [125, 150], 100));
  root.classList.toggle('high-contrast', highContrast === true);
  root.classList.toggle('reduced-motion', reducedMotion === true);
  root.classList.toggle('access-mode', accessMode === true);
}
