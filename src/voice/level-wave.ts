/*
 * Opens the microphone and redraws the bars of `recWave` from its level once per animation frame,
 * or switches to a fallback look with a note where no level can be had. The `over` flag is shared
 * by the frame loop, an opening still under way and the returned function, so one call of that
 * function ends all of it.
 */
import { hasMicrophone, type Microphone, openMic } from '../platform/speech/microphone';
import { byId } from '../shell/kit/page';
import { clamp } from '../util/number';

/** How far each bar of the wave follows the voice. */
const MIC_WAVE_WEIGHTS = [0.45, 0.6, 0.75, 0.9, 1, 0.9, 1, 0.85, 0.7, 0.9, 0.6, 0.45];

/** Shows how loud the speaker is, until the returned function ends it and frees the microphone. */
export function startWave(): () => void {
  let microphone: Microphone | undefined;
  let over = false;
  const withoutLevel = () => {
    byId('recWave').classList.add('wave-fallback');
    byId('recLevelNote').hidden = false;
  };
  const follow = (level: () => number) => {
    if (over) return;
    drawBars(level());
    requestAnimationFrame(() => follow(level));
  };
  const open = async () => {
    const opened = await openMic();
    // The wave may have ended while the microphone was still opening. The returned function had
    // nothing to close then, so it is closed here.
    if (over || !opened.level) opened.close();
    if (over) return;
    if (!opened.level) {
      withoutLevel();
      return;
    }
    microphone = opened;
    follow(opened.level);
  };
  if (hasMicrophone()) open().catch(() => !over && withoutLevel());
  else withoutLevel();
  return () => {
    over = true;
    microphone?.close();
    byId('recWave').classList.remove('wave-fallback');
    byId('recLevelNote').hidden = true;
    drawBars(0);
  };
}

function drawBars(level: number): void {
  for (const [place, bar] of [...byId('recWave').children].entries()) {
    const weight = MIC_WAVE_WEIGHTS[place % MIC_WAVE_WEIGHTS.length] ?? 1;
    // At full level a bar of weight 0.6 reaches 15 + 85 * 1 * 0.6 = 66%; at level 0 each bar keeps
    // 15%.
    (bar as HTMLElement).style.blockSize = `${Math.round(15 + 85 * clamp(level, 0, 1) * weight)}%`;
  }
}
