import { guarded } from '../../util/guard';
import type { TextKey } from '../strings';
import { t } from './language';
import { emptyNote } from './rows';

interface Hosted<Module> {
  /** Looked up at each drawing; nothing when the module is missing or can't draw. */
  module: () => Module | undefined;
  draw: (module: Module, place: HTMLElement) => unknown;
  /** Leads the module back to its first page. What it reads anew meanwhile is drawn once that has come. */
  open?: (module: Module) => unknown;
  missing: TextKey;
}

/**
 * What a screen or a room holds when another module draws it by itself. Each opening has a place of its own, so that a
 * late answer draws into what is gone and not into the next room; redraws keep the place, and with it what is half typed.
 */
export function hostModule<Module>({ module, draw, open, missing }: Hosted<Module>) {
  let place = document.createElement('div');

  function drawInto(target: HTMLElement): void {
    const found = module();
    if (found && target.isConnected) guarded(() => draw(found, target));
  }

  function onOpen(): void {
    place = document.createElement('div');
    const opened = place;
    const found = module();
    const reading = found && guarded(() => open?.(found));
    const drawAgain = () => drawInto(opened);
    if (reading instanceof Promise) reading.then(drawAgain, drawAgain);
  }

  function content(): unknown {
    if (!module()) return emptyNote(t(missing));
    const shown = place;
    // The place is on the page once the screen around it has been drawn.
    queueMicrotask(() => drawInto(shown));
    return shown;
  }

  return { onOpen, content };
}
