import { nothing, render } from 'lit-html';
import { guarded } from '../shell/kit/guard';
import { byId } from '../shell/kit/page';

/**
 * What stands around the messages on the home screen, by its place in the page. Each strip shows while its owner gives it
 * something to show.
 */
export const homeStrips: Partial<
  Record<'professionReminder' | 'expertCardsStrip' | 'decisionCardsStrip' | 'customButtonsStrip', () => unknown>
> = {};

export function drawHomeStrips(): void {
  for (const [id, content] of Object.entries(homeStrips)) {
    const drawn = guarded(content);
    const strip = byId(id);
    if (!drawn && strip.hidden) continue;
    render(drawn ?? nothing, strip);
    strip.hidden = !drawn;
  }
}
