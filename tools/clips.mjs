import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/*
 * Draws the assistant's clips and stills out of `public/avatar/figure.svg`, and writes their sizes, digests and lengths
 * into the manifest and the maps. It needs ffmpeg; what it makes is committed, so that nothing else does.
 */
const AVATAR = 'public/avatar';
const SIGNS = 'public/signs';
const SIZE = 480;
const FPS = 24;
const SECONDS = 4;
const FRAMES = FPS * SECONDS;
const H264 = '-c:v libx264 -profile:v main -preset veryslow -crf 27 -movflags +faststart'.split(' ');

const figure = readFileSync(join(AVATAR, 'figure.svg'), 'utf8');
const ground = part('ground');
const grounds = { light: ground, dark: ground.replace('#3b9a88', '#338a7a') };
const folder = mkdtempSync(join(tmpdir(), 'bexaro-clips-'));
for (const place of [AVATAR, SIGNS]) mkdirSync(join(place, 'full'), { recursive: true });

/**
 * What he does at a moment of a clip, from 0 to 1. In a crop of 48 px only hands, what they hold and a tilted head tell
 * one motion from another. A loop's last moment leads into its first.
 *
 * @typedef {{ tilt?: number, drop?: number, look?: number, closed?: boolean, mouth?: number, hands?: [number, number][],
 *   behind?: string, held?: string, before?: string }} Pose
 * @type {Record<string, (moment: number) => Pose>}
 */
const motions = {
  idle: (moment) => ({ tilt: 2.5 * wave(moment), drop: 1.5 * wave(2 * moment), closed: blinks(moment) }),
  working: (moment) => ({
    tilt: 4 * wave(moment),
    drop: 9,
    look: 4,
    closed: blinks(moment),
    before: keyboard(),
    hands: [
      [72 + 5 * wave(2 * moment), 164 - 7 * Math.max(0, wave(8 * moment))],
      [128 + 5 * wave(2 * moment), 164 - 7 * Math.max(0, -wave(8 * moment))],
    ],
  }),
  making: (moment) => ({
    tilt: 6 * wave(moment),
    drop: -2,
    closed: blinks(moment),
    mouth: Math.abs(wave(3 * moment)) * (0.55 + 0.45 * wave(5 * moment)),
    held: box(100, 158 + 3 * wave(2 * moment), 30 * wave(moment)),
    hands: [
      [66 - 5 * wave(2 * moment), 156 + 9 * wave(moment)],
      [134 + 5 * wave(2 * moment), 156 - 9 * wave(moment)],
    ],
  }),
  waking(moment) {
    const awake = rise(moment, 0.25, 0.45);
    const stretch = awake - rise(moment, 0.72, 0.95);
    return {
      tilt: 20 * (1 - awake) - 4 * stretch,
      drop: 12 * (1 - awake) - 3 * stretch,
      closed: moment < 0.42 || (moment > 0.5 && moment < 0.66),
      mouth: stretch * 0.9,
      hands: stretch > 0.02 ? [between([56, 220], [30, 62], stretch), between([144, 220], [170, 62], stretch)] : [],
    };
  },
  milestone(moment) {
    const joy = rise(moment, 0, 0.15) - rise(moment, 0.85, 1);
    const hop = joy * Math.abs(wave(2 * moment));
    const [x, y] = between([150, 220], [156, 58], joy);
    return {
      tilt: -6 * joy * wave(2 * moment),
      drop: -5 * hop,
      mouth: 0.5 * joy,
      behind: confetti(moment, joy),
      held: joy > 0.02 ? star(x, y - 24 - 6 * hop, 20 * wave(moment)) : '',
      hands: joy > 0.02 ? [between([50, 220], [36, 74 - 6 * hop], joy), [x, y - 6 * hop]] : [],
    };
  },
  call: (moment) => ({
    tilt: 10 + 3 * wave(moment),
    closed: blinks(moment),
    mouth: Math.max(0, wave(2 * moment)) * Math.abs(wave(5 * moment)) * 0.7,
    held: phone(148, 98 + 2 * wave(moment)),
    hands: [[152, 108 + 2 * wave(moment)]],
  }),
};

for (const motion of ['idle', 'working', 'making', 'waking', 'milestone']) {
  drawFrames(motion);
  encode(motion, `full/bexaro-full-${motion}.mp4`, `full/bexaro-full-darkmode-${motion}.mp4`);
  copyFileSync(inAvatar(`full/bexaro-full-${motion}.mp4`), inAvatar(`full/bexaro-full-${motion}-keyed.mp4`));
  encodeTransparent(motion, `full/bexaro-full-${motion}-rgba.webm`);
  copyFileSync(inAvatar(`full/bexaro-full-${motion}-rgba.webm`), inAvatar(`bexaro-${motion}.webm`));
}
for (const clip of ['idle', 'idle-keyed', 'darkmode-idle']) encodeSmall(`bexaro-full-${clip}.mp4`);
drawFrames('call');
encode('call', 'full/bexaro-full-call-light-idle.mp4', 'full/bexaro-full-call-dark-idle.mp4');
drawStills();
writeManifest();
writeMaps();
rmSync(folder, { recursive: true });

/** @param {string} motion */
function drawFrames(motion) {
  const pose = motions[motion];
  for (let frame = 0; pose && frame < FRAMES; frame++) {
    writeFileSync(join(folder, `${motion}-${frame}.svg`), picture(posed(pose(frame / FRAMES))));
  }
}

/** @param {string} motion @param {string} light @param {string} dark */
function encode(motion, light, dark) {
  for (const [theme, file] of /** @type {const} */ ([
    ['light', light],
    ['dark', dark],
  ])) {
    const behind = join(folder, `${theme}.svg`);
    writeFileSync(behind, picture(grounds[theme]));
    ffmpeg(
      '-loop',
      '1',
      '-framerate',
      `${FPS}`,
      '-i',
      behind,
      ...frames(motion),
      '-filter_complex',
      '[0][1]overlay=shortest=1,format=yuv420p',
      ...H264,
      inAvatar(file),
    );
  }
}

/** For the circle in the corner, where he stands still for hours. @param {string} file */
function encodeSmall(file) {
  mkdirSync(inAvatar('small'), { recursive: true });
  ffmpeg(
    '-i',
    inAvatar(`full/${file}`),
    '-vf',
    'fps=12,scale=144:144:flags=lanczos',
    ...H264,
    inAvatar(`small/${file}`),
  );
}

/** @param {string} motion @param {string} file */
function encodeTransparent(motion, file) {
  ffmpeg(
    ...frames(motion),
    '-c:v',
    'libvpx-vp9',
    '-pix_fmt',
    'yuva420p',
    '-b:v',
    '0',
    '-crf',
    '42',
    '-row-mt',
    '1',
    inAvatar(file),
  );
}

function drawStills() {
  const calm = posed({});
  const calling = posed(motions.call?.(0) ?? {});
  for (const file of ['bexaro-cutout.webp', 'full/bexaro-full-alpha.webp']) still(calm, file);
  for (const file of ['full/bexaro-full.webp', 'full/bexaro-full-keyed.webp']) still(grounds.light + calm, file);
  still(grounds.dark + calm, 'full/bexaro-full-darkmode.webp');
  for (const theme of /** @type {const} */ (['light', 'dark'])) {
    const name = `full/bexaro-full-call-${theme}`;
    still(grounds[theme] + calling, `${name}.png`);
    const jpeg = join(folder, 'call.jpg');
    ffmpeg('-i', inAvatar(`${name}.png`), '-q:v', '6', jpeg);
    writeFileSync(inAvatar(`${name}.jpg.b64`), readFileSync(jpeg, 'base64'));
  }
}

/** @param {string} drawing @param {string} file */
function still(drawing, file) {
  const source = join(folder, 'still.svg');
  writeFileSync(source, picture(drawing));
  ffmpeg('-i', source, '-frames:v', '1', ...(file.endsWith('.webp') ? ['-quality', '80'] : []), inAvatar(file));
}

function writeManifest() {
  const name = join(AVATAR, 'avatar-manifest.json');
  const manifest = JSON.parse(readFileSync(name, 'utf8'));
  for (const record of manifest.files) Object.assign(record, measured(record.file));
  manifest.source_files_count = manifest.files.length;
  manifest.total_bytes = manifest.files.reduce(
    (/** @type {number} */ sum, /** @type {{ size_bytes: number }} */ { size_bytes }) => sum + size_bytes,
    0,
  );
  writeJson(name, manifest);
}

/** A file that the app leads elsewhere keeps its name in the map, with the digest and size of what is played for it. */
function writeMaps() {
  const motionsName = join(SIGNS, 'motion-map.json');
  const map = JSON.parse(readFileSync(motionsName, 'utf8'));
  const played = new Map([
    ['thinking-control-room.mp4', 'full/bexaro-full-working.mp4'],
    ['working-desk-control-room.mp4', 'full/bexaro-full-making.mp4'],
    ['hurried.mp4', 'full/bexaro-full-working.mp4'],
  ]);
  for (const { clip } of map.states) {
    for (const variant of [clip.light, clip.dark].filter(Boolean)) {
      const { size_bytes, sha256 } = measured(played.get(variant.file) ?? variant.file);
      Object.assign(variant, { sha256, size: size_bytes });
    }
    Object.assign(clip, { duration_s: SECONDS, width: SIZE, height: SIZE, fps: FPS, codec: 'h264', audio: 'none' });
  }
  writeJson(motionsName, map);

  const signsName = join(SIGNS, 'sign-map.json');
  const signs = JSON.parse(readFileSync(signsName, 'utf8'));
  const { clip } = signs.entries.find((/** @type {{ kind: string }} */ { kind }) => kind === 'mechanism-test');
  for (const theme of ['light', 'dark']) {
    copyFileSync(inAvatar(clip[theme]), join(SIGNS, clip[theme]));
  }
  Object.assign(clip, { sha256: digest(join(SIGNS, clip.light)), duration_s: SECONDS });
  writeJson(signsName, signs);
}

/** @param {string} file */
function measured(file) {
  return { size_bytes: readFileSync(inAvatar(file)).length, sha256: digest(inAvatar(file)) };
}

/** @param {string} name */
function digest(name) {
  return createHash('sha256').update(readFileSync(name)).digest('hex');
}

/** @param {string} name @param {unknown} content */
function writeJson(name, content) {
  writeFileSync(name, `${JSON.stringify(content, null, 2)}\n`);
}

/** @param {string} file */
function inAvatar(file) {
  return join(AVATAR, file);
}

/** @param {string} motion */
function frames(motion) {
  return ['-framerate', `${FPS}`, '-i', join(folder, `${motion}-%d.svg`)];
}

/** @param {string[]} options */
function ffmpeg(...options) {
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...options], { stdio: 'inherit' });
}

/** @param {string} drawing */
function picture(drawing) {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 200 200">${drawing}</svg>`;
}

/** A group of the figure, which stands at the margin of its parts. @param {string} id */
function part(id) {
  const [, content] = new RegExp(`^  <g id="${id}">(.*?)^  </g>`, 'ms').exec(figure) ?? [];
  if (!content) throw new Error(`The figure has no ${id}`);
  return content;
}

/** @param {Pose} pose */
function posed({ tilt = 0, drop = 0, look = 0, closed, mouth = 0, hands = [], behind = '', held = '', before = '' }) {
  const eyes = closed
    ? '<path d="M78 83c3 3 7 3 10 0M112 83c3 3 7 3 10 0" stroke="#15191f" stroke-width="3" stroke-linecap="round" fill="none"/>'
    : `<g transform="translate(0 ${look})">$1</g>`;
  const speaking = `<ellipse cx="100" cy="113" rx="${11 - 2 * mouth}" ry="${3 + 7 * mouth}" fill="#5c2320"/>`;
  const head = part('head')
    .replace(/<g id="eyes">(.*?)<\/g>/, eyes)
    .replace(/<path id="mouth".*?\/>/, (smile) => (mouth > 0.1 ? speaking : smile));
  return `${behind}${part('body')}
    <g transform="translate(0 ${drop}) rotate(${tilt} 100 132)">${head}</g>
    ${hands.map(([x, y]) => arm(x, y)).join('')}${before}${held}${hands.map(([x, y]) => hand(x, y)).join('')}`;
}

/** @param {number} x @param {number} y */
function arm(x, y) {
  const elbow = x < 100 ? 22 : 178;
  const sleeve = `M${elbow} 214L${x} ${y + 10}`;
  return `<path d="${sleeve}" stroke="#3a4450" stroke-width="31" stroke-linecap="round"/>
    <path d="${sleeve}" stroke="#15191f" stroke-width="27" stroke-linecap="round"/>`;
}

/** @param {number} x @param {number} y */
function hand(x, y) {
  return `<ellipse cx="${x}" cy="${y}" rx="15" ry="14" fill="#e8b48c" stroke="#a86f4a" stroke-width="2"/>
    <path d="M${x - 5} ${y - 11}v9M${x + 3} ${y - 12}v9" stroke="#a86f4a" stroke-width="2" stroke-linecap="round"/>`;
}

function keyboard() {
  const keys = [0, 1, 2, 3, 4, 5, 6].map(
    (key) => `<rect x="${48 + key * 15.4}" y="178" width="11" height="8" rx="2"/>`,
  );
  return `<path d="M40 170h120l10 30H30z" fill="#f4f1ea"/><g fill="#8fa3ad">${keys.join('')}</g>`;
}

/** @param {number} x @param {number} y @param {number} turn */
function box(x, y, turn) {
  return `<g transform="translate(${x} ${y}) rotate(${turn})"><rect x="-23" y="-23" width="46" height="46" rx="7" fill="#f2c14e"/>
    <path d="M-23 0h46M0-23v46" stroke="#c4473a" stroke-width="8"/></g>`;
}

/** @param {number} x @param {number} y @param {number} turn */
function star(x, y, turn) {
  return `<path transform="translate(${x} ${y}) rotate(${turn}) scale(1.25)" fill="#f2c14e" stroke="#b5822a" stroke-width="2"
    stroke-linejoin="round" d="M0-22l6.5 14.2 15.500 1.600-11.600 10.400 3.300 15.200L0 11.600l-13.700 7.800 3.300-15.200L-22-6.200l15.500-1.600z"/>`;
}

/** @param {number} x @param {number} y */
function phone(x, y) {
  return `<g transform="translate(${x} ${y}) rotate(14)"><rect x="-11" y="-34" width="22" height="58" rx="6" fill="#f4f1ea"/>
    <rect x="-7" y="-28" width="14" height="42" rx="2" fill="#f2c14e"/></g>`;
}

/** @param {number} moment @param {number} joy */
function confetti(moment, joy) {
  const colours = ['#f2c14e', '#ff9a91', '#ffffff', '#9fe3d3'];
  return Array.from({ length: 14 }, (_, piece) => {
    const x = (piece * 61) % 200;
    const y = ((piece * 37) % 150) + 150 * moment - 40;
    return `<rect x="${x}" y="${y}" width="9" height="9" rx="2" opacity="${Math.max(0, joy)}" fill="${colours[piece % 4]}" transform="rotate(${piece * 40 + 200 * moment} ${x + 4} ${y + 4})"/>`;
  }).join('');
}

/** Goes up and down so often within a clip. @param {number} turns */
function wave(turns) {
  return Math.sin(2 * Math.PI * turns);
}

/** From 0 before a moment to 1 after another, softly. @param {number} moment @param {number} from @param {number} to */
function rise(moment, from, to) {
  const way = Math.min(1, Math.max(0, (moment - from) / (to - from)));
  return way * way * (3 - 2 * way);
}

/** @param {number} moment */
function blinks(moment) {
  return moment > 0.6 && moment < 0.64;
}

/** @param {[number, number]} from @param {[number, number]} to @param {number} way @returns {[number, number]} */
function between([fromX, fromY], [toX, toY], way) {
  return [fromX + (toX - fromX) * way, fromY + (toY - fromY) * way];
}
