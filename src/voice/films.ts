import { isOnView } from '../shell/kit/page';
import { listeners } from '../util/listeners';

/*
 * A film that sounds belongs to its place: out of sight it pauses, and when something else listens or speaks. What does
 * so when a film begins gives way in turn. The assistant's own clips are silent.
 */

const LOOK_MS = 1000;

const begun = listeners();
/** Runs when a film begins to sound. */
export const onFilm = begun.add;

let looking: ReturnType<typeof setInterval> | undefined;

for (const event of ['play', 'volumechange']) {
  document.addEventListener(
    event,
    ({ target }) => {
      const film = target as HTMLVideoElement;
      if (!sounds(film)) return;
      begun.tell();
      pauseFilms((other) => other !== film);
      looking ??= setInterval(look, LOOK_MS);
    },
    true,
  );
}

export function pauseFilms(which: (film: HTMLVideoElement) => boolean = () => true): void {
  for (const film of soundingFilms()) if (which(film)) film.pause();
}

function look(): void {
  pauseFilms((film) => !isOnView(film));
  if (soundingFilms().length > 0) return;
  clearInterval(looking);
  looking = undefined;
}

function soundingFilms(): HTMLVideoElement[] {
  return [...document.querySelectorAll('video')].filter(sounds);
}

function sounds({ paused, muted }: HTMLVideoElement): boolean {
  return !paused && !muted;
}
