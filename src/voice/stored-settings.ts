import { state } from '../store/live-state';
import { isNumber } from '../util/number';
import { oneOf } from '../util/text';
import { voiceDialect } from './dialects';
import { voiceVolume } from './voice-choice';

/** Puts stored settings in order that no control could have made; the next save keeps them so. */
export function normalizeA11ySettings(): void {
  const { settings } = state;
  Object.assign(settings, {
    voiceDialect: voiceDialect(),
    voiceVolume: voiceVolume(),
    voiceRate: isNumber(settings.voiceRate) ? settings.voiceRate : 1,
    fontScale: oneOf(settings.fontScale, [125, 150], 100),
  });
}
