import manifest from '../../public/avatar/avatar-manifest.json';

/** The avatar's files for whoever plays them outside this app; nothing here reads these lists. */
const motions = ['idle', 'working', 'making', 'waking', 'milestone'];

window.BEXARO_FULL_FILES = manifest.files.map(({ file }) => file);

/** For each motion what can show it, the best first. */
window.BEXARO_FULL_FALLBACKS = {
  ...Object.fromEntries(motions.map((motion) => [motion, filesOf(motion)])),
  'call-light': ['full/bexaro-full-call-light-idle.mp4', 'full/bexaro-full-call-light.png'],
  'call-dark': ['full/bexaro-full-call-dark-idle.mp4', 'full/bexaro-full-call-dark.png'],
};

function filesOf(motion: string): string[] {
  const full = `full/bexaro-full-${motion}`;
  const darkMode = `full/bexaro-full-darkmode-${motion}.mp4`;
  return [`bexaro-${motion}.webm`, `${full}-rgba.webm`, `${full}-keyed.mp4`, `${full}.mp4`, darkMode];
}
