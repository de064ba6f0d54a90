/** The pictures of the operations dashboard, which is light on dark. */

/** The header: lines that run to a frame around the title, which is longer in some languages. */
const header = (half) => {
  // The frame is centred on 180, the middle of the picture's 360. `half` is half of its upper
  // edge: 78 gives 102 and 258.
  const [left, right] = [180 - half, 180 + half];
  // Several lengths hang on `half` and must change together. For 78, the frame runs 156 to the
  // right, 14 inwards on its way down, and 28 - 156 = -128 back, which leaves 14 on the other side
  // too. The bright line turns down at 94, runs 136 along the bottom from 112 to 248 and is up
  // again at 266. The dots sit on these two bends, at `left - 8` and `right + 8`.
  return `
    <defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#123a8c" /><stop offset="1" stop-color="#0b1b47" /></linearGradient></defs>
    <rect width="360" height="84" fill="url(#g)" />
    <path d="M${left} 4h${half * 2}l-14 36h${28 - half * 2}z" fill="#1d59c4" fill-opacity=".45" />
    <g fill="none" stroke="#39b4ff" stroke-width="1.4" stroke-linejoin="round">
      <path d="M0 22h${left - 8}l18 20h${2 * half - 20}l18-20H360" />
      <path d="M0 26h${left - 12}l18 20h${2 * half - 12}l18-20H360" stroke-opacity=".35" />
    </g>
    <g fill="#39b4ff"><circle cx="${left - 8}" cy="22" r="2.4" /><circle cx="${right + 8}" cy="22" r="2.4" /></g>`;
};

/**
 * The stroke is 2.4 wide, so paths run 1.2 inside the edge, at 1.2 or 10.8 of 12, and the line
 * just touches the border of the picture. The square caps lengthen the open ends by another 1.2,
 * which carries them from 11 or 1 past the border, so that no gap stays there.
 */
const corner = (lines) =>
  `<path d="${lines}" fill="none" stroke="#39b4ff" stroke-width="2.400" stroke-linecap="square" />`;

/** The ground of a place in a ranking. */
const badge = (light, dark) => `
  <defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${light}" /><stop offset="1" stop-color="${dark}" /></linearGradient></defs>
  <path d="M8 1h20l7 10-7 10H8L1 11z" fill="url(#g)" />`;

const trend = (colour, way) => `<path d="${way}" fill="${colour}" />`;
/**
 * Both arrows fill a grid of 12, with the tip at 1 and the foot at 11 for this one. `DOWN` is the
 * same shape mirrored at 6: its tip is at 11, and the shoulders move from 6.5 to 5.5.
 */
const UP = 'M6 1l5 5.500H8V11H4V6.500H1z';
const DOWN = 'M6 11L1 5.500h3V1h4v4.500h3z';

/** A tile, with the mark of how its figure stands to its target. */
const tile = (colour, markColour, mark) => `
  <rect x="1" y="1" width="108" height="68" rx="5" fill="${colour}" fill-opacity=".2" stroke="${colour}" stroke-width="1.200" />
  <path d="M1 12V6a5 5 0 0 1 5-5h14" fill="none" stroke="${colour}" stroke-width="2.600" />
  <circle cx="96" cy="13" r="7" fill="${markColour}" />
  <path d="${mark}" fill="none" stroke="#0b1b47" stroke-width="1.800" stroke-linecap="round" stroke-linejoin="round" />`;

/**
 * `shapes` is bare SVG content. `draw.mjs` wraps it in an `svg` of this width and height without a
 * view box, so the coordinates in the shapes are the same units as the size, and whatever lies
 * beyond the size is cut off.
 */
const picture = (name, width, height, shapes) => ({
  file: `business/${name}.png`,
  width,
  height,
  shapes,
});

/**
 * Shapes may use the id "g" again and again, because `draw.mjs` loads each picture as a document
 * of its own. The two headers differ in the frame alone: 156 wide for 78, 224 for 112. The marks
 * of the tiles are drawn around 96, 13, the centre of the small circle in `tile`, and have to stay
 * within its radius of 7: a tick, an arrow down and an arrow up.
 */
export const dashboardPictures = [
  picture(
    'back',
    24,
    24,
    '<path d="M15 5l-7 7 7 7" fill="none" stroke="#fff" stroke-width="2" stroke-linecap="round" stroke-linejoin="round" />',
  ),
  picture('header-bg', 360, 84, header(78)),
  picture('en-header-bg', 360, 84, header(112)),
  picture('left-top', 12, 12, corner('M1.200 11V1.200H11')),
  picture('right-top', 12, 12, corner('M1 1.200h9.800V11')),
  picture('left-bottom', 12, 12, corner('M1.200 1v9.800H11')),
  picture('right-bottom', 12, 12, corner('M1 10.800h9.800V1')),
  picture(
    'noData',
    105,
    75,
    `<rect x="22" y="10" width="61" height="54" rx="5" fill="#2a4b91" />
    <g fill="#7fa2e6"><rect x="32" y="42" width="9" height="14" rx="1.500" /><rect x="48" y="34" width="9" height="22" rx="1.500" /><rect x="64" y="38" width="9" height="18" rx="1.500" /></g>
    <path d="M31 30l14-8 11 4 18-8" fill="none" stroke="#39b4ff" stroke-width="2.500" stroke-linecap="round" stroke-linejoin="round" stroke-dasharray=".5 5" />`,
  ),
  picture('num1', 36, 22, badge('#ffd978', '#f0a01e')),
  picture('num2', 36, 22, badge('#e8eefb', '#a9b9d8')),
  picture('num3', 36, 22, badge('#f3bd91', '#cf8248')),
  picture('cash-up', 12, 12, trend('#12F81F', UP)),
  picture('cash-down', 12, 12, trend('#ff6a4a', DOWN)),
  picture('warn-normal', 110, 70, tile('#1fae5c', '#12F81F', 'M93 13.200l2.200 2.300 4-4.800')),
  picture(
    'warn-yellow',
    110,
    70,
    tile('#e0a32c', '#FA4214', 'M96 9.800v6.400M93.200 13.600l2.800 2.800 2.800-2.800'),
  ),
  picture(
    'warn-blue',
    110,
    70,
    tile('#2f7df0', '#12B8FC', 'M96 16.200V9.800M93.200 12.400L96 9.600l2.800 2.800'),
  ),
];
