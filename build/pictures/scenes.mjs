/** The larger pictures, and the small marks inside pages. Width and height are those at which they are shown. */
const ground = '<ellipse cx="105" cy="132" rx="78" ry="9" fill="#e6edf8" />';
/**
 * Uses the coordinates of `ground`, so that both can be scaled and moved as one group. The closing
 * line is the flat base at 112; the ellipse begins at 132 - 9 = 123, so the cloud floats 11 above
 * it.
 */
const cloud =
  '<path d="M62 112a24 24 0 0 1-4-47.7 33 33 0 0 1 63-9.3 26 26 0 0 1 36 24 16.7 16.7 0 0 1-3 33z" fill="#d3e3fc" />';
/**
 * A warning sign centred on the given point: for 146, 104 the bar runs from 96 to 105 and the dot
 * sits at 112. Half of the white ring lies outside the radius of 17, so the sign reaches 19 from
 * its centre and needs that much room inside the picture. It goes last in a scene, where the ring
 * sets it off from the shapes below.
 */
const mark = (x, y) => `
  <circle cx="${x}" cy="${y}" r="17" fill="#ec5f57" stroke="#fff" stroke-width="4" />
  <path d="M${x} ${y - 8}v9" stroke="#fff" stroke-width="4" stroke-linecap="round" />
  <circle cx="${x}" cy="${y + 8}" r="2.3" fill="#fff" />`;

/**
 * Attributes, not an element: they go inside the tag of a `path`. Sharing them keeps the two
 * arrows alike, so that nothing but the direction changes when one takes the other's place.
 */
const arrow = 'fill="none" stroke="#667085" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"';

/**
 * `width` sets the box, while the text is centred at half the width of the surrounding `svg`. The
 * two agree just as long as the same number is given here and as the width of the picture, as with
 * 46 and 58 below. The text goes into the markup as it is, so a "<" or "&" would have to be
 * written as an entity. The font's name is in single quotes because the attribute already uses
 * double ones.
 */
const label = (text, width) => `
  <rect width="${width}" height="20" rx="5" fill="#fdecea" />
  <text x="50%" y="14.5" fill="#c9281f" font-family="'Noto Sans CJK SC', sans-serif" font-size="12" font-weight="600" text-anchor="middle">${text}</text>`;

/** An end of a journey. */
const stop = (text, colour) => `
  <circle cx="9" cy="9" r="9" fill="${colour}" />
  <text x="50%" y="12.9" fill="#fff" font-family="'Noto Sans CJK SC', sans-serif" font-size="10.5" font-weight="600" text-anchor="middle">${text}</text>`;

/** A call: the handset, and the way it went. */
const call = (way, colour) => `
  <g fill="none" stroke="${colour}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">
    <path d="M5 4.5h3.300l1.700 4.300-2.200 1.700a12 12 0 0 0 5.700 5.700l1.700-2.200 4.300 1.700V19a1.500 1.500 0 0 1-1.500 1.500C10.300 20.500 3.500 13.700 3.500 6A1.500 1.500 0 0 1 5 4.500z" />
    <path d="${way}" />
  </g>`;
/**
 * The keys become the file names. The handset is the same in all three, and the sign in the upper
 * right corner tells them apart: an arrow towards the handset in blue, one away from it in green,
 * and a cross in red.
 */
const calls = {
  hr_icon: call('M20.500 3.500l-6 6M14.500 5v4.500H19', '#1f74e8'),
  hc_icon: call('M14.500 9.500l6-6M16 3.500h4.500V8', '#077a50'),
  wj_icon: call('M15 4l5 5M20 4l-5 5', '#c9281f'),
};

/** Stamps for the state of a bill: the file's name, the text in both languages, and the colour. */
const stamps = [
  ['pending-approval', '待审批', 'Pending', '#a65800'],
  ['under-approval', '审批中', 'In review', '#1569dc'],
  ['approved', '审批通过', 'Approved', '#077a50'],
  ['unapproved', '审批未通过', 'Refused', '#c9281f'],
  ['icon-diaobo-finish', '调拨完毕', 'Moved', '#077a50'],
  ['icon-retrieved-in-transit', '在途中', 'On its way', '#1569dc'],
  ['icon-approved', '审批已通过', 'Approved', '#077a50'],
];
/** The same for documents, and for what employees ask for: the names of both files, the texts, and the colour. */
const requestStamps = [
  ['icon_pending_approval', '待处理', 'unapproved-en', 'Open', '#a65800'],
  ['icon_in_approval', '审批中', 'icon_in_approval_en', 'In review', '#1569dc'],
  ['icon_passed', '审批通过', 'approved-en', 'Approved', '#077a50'],
  ['icon_not_appeal', '审批未通过', 'icon_not_appeal_en', 'Refused', '#c9281f'],
  ['icon_archived_part', '部分归档', 'icon_archived_part_en', 'Partly filed', '#1569dc'],
  ['icon_archived', '已归档', 'icon_archived_en', 'Filed', '#525c70'],
  ['icon_no_approval_required', '无需审批', 'icon_no_approval_required_en', 'No review', '#525c70'],
  ['icon_attendance_pending_approval', '待审批', 'icon_attendance_pending_approval_en', 'Pending', '#a65800'],
];
/**
 * Turns the stamp around 50, 30, the middle of the 100 by 60 that `scenes` gives it, so that its
 * right end rises. With its stroke the frame measures 90.4 by 32.4; turned by 14 degrees it needs
 * about 96 by 53, so there is little room to enlarge it before the corners are cut. Five Chinese
 * characters at size 14 take 70 of the 81 inside the inner frame. The group's stroke would also
 * outline the letters, hence the text's own fill and its stroke of "none".
 */
const stamp = (text, colour) => `
  <g transform="rotate(-14 50 30)" fill="none" stroke="${colour}">
    <rect x="6" y="15" width="88" height="30" rx="6" stroke-width="2.4" />
    <rect x="9.500" y="18.500" width="81" height="23" rx="3.500" stroke-width="0.800" />
    <text x="50" y="35" fill="${colour}" stroke="none" font-family="'Noto Sans CJK SC', sans-serif" font-size="14" font-weight="700" text-anchor="middle">${text}</text>
  </g>`;

/**
 * Each row of stamps becomes two pictures, one for each language. In the first group the English
 * name is the Chinese one with "-en" added: `approved.png` and `approved-en.png`. The second
 * follows no such pattern, so its rows spell out both names. `approved-en` and `unapproved-en`
 * occur in both groups, the latter with different texts, and do not collide because
 * "../../document/img/" leads from the folder in `draw.mjs` to `public/document/img/`. Within the
 * larger scenes the order of the shapes counts: ground first, warning sign last.
 */
export const scenes = [
  ...stamps.flatMap(([name, chinese, english, colour]) =>
    [
      ['', chinese],
      ['-en', english],
    ].map(([language, text]) => ({
      file: `icons/${name}${language}.png`,
      width: 100,
      height: 60,
      shapes: stamp(text, colour),
    })),
  ),
  ...requestStamps.flatMap(([name, chinese, englishName, english, colour]) =>
    [
      [name, chinese],
      [englishName, english],
    ].map(([file, text]) => ({
      file: `../../document/img/${file}.png`,
      width: 100,
      height: 60,
      shapes: stamp(text, colour),
    })),
  ),
  {
    file: '../../document/img/icon_default_avatar.png',
    width: 64,
    height: 64,
    shapes:
      '<rect width="64" height="64" fill="#e6edf8" /><circle cx="32" cy="25" r="11" fill="#9db4d8" /><path d="M10 64a22 22 0 0 1 44 0z" fill="#9db4d8" />',
  },
  ...Object.entries(calls).map(([name, shapes]) => ({
    file: `icons/${name}.png`,
    width: 24,
    height: 24,
    shapes,
  })),
  {
    file: 'icon_net_error.png',
    width: 410,
    height: 200,
    shapes: `<g transform="translate(78 8) scale(1.2)">${ground}${cloud}
      <g fill="none" stroke="#2f7df0" stroke-width="7" stroke-linecap="round">
        <path d="M78 76a39 39 0 0 1 54 0" stroke-opacity=".35" />
        <path d="M89 87.5a23 23 0 0 1 32 0" />
      </g>
      <circle cx="105" cy="101" r="5" fill="#2f7df0" />${mark(146, 104)}</g>`,
  },
  {
    file: 'tui-sp.png',
    width: 210,
    height: 150,
    shapes: `${ground}
      <rect x="62" y="18" width="86" height="108" rx="10" fill="#d3e3fc" />
      <rect x="74" y="32" width="62" height="34" rx="5" fill="#fff" />
      <path d="M84 57l11-11 9 7 16-13" fill="none" stroke="#2f7df0" stroke-width="4" stroke-linecap="round" stroke-linejoin="round" />
      <g stroke="#fff" stroke-width="6" stroke-linecap="round"><path d="M77 81h56M77 95h56M77 109h30" /></g>
      ${mark(146, 112)}`,
  },
  {
    file: 'product-noimg.png',
    width: 100,
    height: 100,
    shapes: `<rect width="100" height="100" fill="#eef1f6" />
      <g stroke="#aeb7c6" stroke-width="3.5" stroke-linejoin="round" stroke-linecap="round" fill="none">
        <path d="M50 26l22 11.5v25L50 74 28 62.5v-25z" fill="#f8f9fb" />
        <path d="M28.5 38L50 49.5 71.5 38M50 49.5V73M39 32l22 11.5" />
      </g>`,
  },
  // There is nothing to show.
  {
    file: 'emprty.png',
    width: 210,
    height: 150,
    shapes: `${ground}
      <rect x="46" y="22" width="118" height="102" rx="10" fill="#d3e3fc" />
      <g fill="#fff"><rect x="64" y="82" width="16" height="26" rx="3" /><rect x="90" y="66" width="16" height="42" rx="3" /><rect x="116" y="74" width="16" height="34" rx="3" /></g>
      <path d="M62 56l26-14 22 9 34-17" fill="none" stroke="#2f7df0" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" stroke-dasharray="1 10" />`,
  },
  // The filter of a statistic.
  {
    file: 'top-filt1.png',
    width: 24,
    height: 24,
    shapes:
      '<path d="M4 5h16l-6.200 7.200v6L10.200 20v-7.800z" fill="none" stroke="#1d2433" stroke-width="1.900" stroke-linejoin="round" />',
  },
  // Opens and closes the lines below a detail card.
  {
    file: 'icon-downarrow.png',
    width: 20,
    height: 20,
    shapes: `<path d="M5 7.5l5 5 5-5" ${arrow} />`,
  },
  {
    file: 'icon-uparrow.png',
    width: 20,
    height: 20,
    shapes: `<path d="M5 12.5l5-5 5 5" ${arrow} />`,
  },
  { file: 'img-yq-label.png', width: 46, height: 20, shapes: label('已逾期', 46) },
  { file: 'img-yq-label-en.png', width: 58, height: 20, shapes: label('Overdue', 58) },
  { file: 'trak-start.png', width: 18, height: 18, shapes: stop('起', '#077a50') },
  { file: 'trak-start-en.png', width: 18, height: 18, shapes: stop('A', '#077a50') },
  { file: 'trak-end.png', width: 18, height: 18, shapes: stop('终', '#c9281f') },
  { file: 'trak-end-en.png', width: 18, height: 18, shapes: stop('B', '#c9281f') },
];
