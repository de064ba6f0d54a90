/**
 * The pictures of the manager home's entries, by name. Each is drawn on a grid of 48 and lies within 11 to 37.
 * Classes: "f" a solid shape, "s" a soft one, "l" a line, "sl" a soft line.
 */
const person = (x, y, scale, kind = 'f') =>
  `<g class="${kind}" transform="translate(${x} ${y}) scale(${scale})"><circle cy="-6" r="4.6"/><path d="M-8.5 8.5a8.5 8.5 0 0 1 17 0z"/></g>`;

/**
 * A sheet of paper with its upper right corner cut off, from 27, 11.5 to 34, 18.5. It spans 14 to
 * 34 across and 11.5 to 36.5 down, which puts its middle at 24, the centre of the grid. Drafts,
 * contracts and returns share it and add their own sign. It has to come first in their markup,
 * since SVG paints later shapes over earlier ones and the sign would otherwise lie under the soft
 * white. Its look comes from the class "s", which `iconMarkup` in `draw.mjs` defines; without that
 * style it would be filled black.
 */
const sheet =
  '<path class="s" d="M16.5 11.5H27l7 7V34a2.5 2.5 0 0 1-2.5 2.5h-15A2.5 2.5 0 0 1 14 34V14a2.5 2.5 0 0 1 2.5-2.5z"/>';

/** By colour: each field of work has its own. */
export const icons = {
  blue: {
    home: `<path class="s" d="M14 22.5V34a2 2 0 0 0 2 2h16a2 2 0 0 0 2-2V22.5l-10-8.5z"/><path class="l" d="M11.8 23.2L24 12.8l12.2 10.4"/><path class="f" d="M21 28a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 27 28v8h-6z"/>`,
    purchase: `<path class="l" d="M11.5 13h2.6c.9 0 1.6.6 1.8 1.4l3 13.2c.2.9 1 1.4 1.8 1.4h11.4"/><path class="s" d="M17 17.2h18.2c.9 0 1.5.8 1.3 1.7l-1.7 6.9c-.2.7-.8 1.2-1.5 1.2H19.2z"/><circle class="f" cx="21.5" cy="34" r="2.4"/><circle class="f" cx="31.5" cy="34" r="2.4"/>`,
    'purchase-order': `<rect class="s" x="13.5" y="13" width="21" height="23.5" rx="2.5"/><rect class="f" x="19" y="10.8" width="10" height="5" rx="1.6"/><path class="l" d="M18.8 21.5h10.4M18.8 26.3h10.4M18.8 31.1h5.5"/>`,
    'purchase-add': `<path class="l" d="M11.5 13h2.6c.9 0 1.6.6 1.8 1.4l3 13.2c.2.9 1 1.4 1.8 1.4h11.4"/><path class="s" d="M17 17.2h7.5a7.5 7.5 0 0 0 10.8 7.2l-.6 1.5c-.3.7-.9 1.1-1.5 1.1H19.2z"/><circle class="f" cx="21.5" cy="34" r="2.4"/><circle class="f" cx="31.5" cy="34" r="2.4"/><path class="l" d="M32 12.5v9M27.5 17h9"/>`,
    draft: `${sheet}<path class="l" d="M18.5 21.5h7M18.5 26.5h4"/><path class="f" d="M25.2 33.7l.9-3.6 7.8-7.8a1.7 1.7 0 0 1 2.4 0l.4.4a1.7 1.7 0 0 1 0 2.4l-7.8 7.8z"/>`,
    staff: `<rect class="s" x="14.5" y="11.5" width="21" height="25" rx="2.8"/><path class="l" d="M12.5 18h4M12.5 24h4M12.5 30h4"/>${person(25.5, 26, 0.72)}`,
    approval: `<rect class="s" x="12" y="30.5" width="24" height="5.5" rx="1.8"/><path class="f" d="M24 11.5a5 5 0 0 1 5 5c0 2.6-1.8 3.8-1.8 6.5h4.3A2.5 2.5 0 0 1 34 25.5V28H14v-2.5a2.5 2.5 0 0 1 2.5-2.5h4.3c0-2.7-1.8-3.9-1.8-6.5a5 5 0 0 1 5-5z"/>`,
    schedule: `<rect class="s" x="12.5" y="14" width="23" height="22" rx="2.8"/><path class="l" d="M18.5 11.5v5M29.5 11.5v5M13.5 21h21"/><path class="f" d="M17.5 25h3.6v3.6h-3.6zM23 25h3.6v3.6H23zM17.5 30.3h3.6V33h-3.6z"/>`,
    message: `<path class="s" d="M14.5 13h19a2.5 2.5 0 0 1 2.5 2.5v13a2.5 2.5 0 0 1-2.5 2.5H24l-6 5v-5h-3.5a2.5 2.5 0 0 1-2.5-2.5v-13a2.5 2.5 0 0 1 2.5-2.5z"/><circle class="f" cx="18.5" cy="22" r="1.9"/><circle class="f" cx="24" cy="22" r="1.9"/><circle class="f" cx="29.5" cy="22" r="1.9"/>`,
  },
  orange: {
    customer: `${person(30.5, 25, 0.85, 's')}${person(20, 27.5, 1)}`,
    'customer-add': `<path class="s" d="M13 13.5a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2V22a7.8 7.8 0 0 0-2.2 14.5H13z"/><path class="f" d="M16.5 16h2.8v2.8h-2.8zM21 16h2.8v2.8H21zM16.5 21.5h2.8v2.8h-2.8zM16.5 27h2.8v2.8h-2.8z"/><path class="l" d="M30.5 24.5v9M26 29h9"/>`,
    'person-add': `<circle class="s" cx="21" cy="18" r="5.8"/><path class="s" d="M11.5 35.5a9.5 9.5 0 0 1 12.9-8.9 8 8 0 0 0 .1 8.9z"/><path class="l" d="M31.5 24.5v9M27 29h9"/>`,
    quotation: `<path class="s" d="M24.6 12H35a1.5 1.5 0 0 1 1.5 1.5v10.4a2 2 0 0 1-.6 1.4L25.3 35.9a2 2 0 0 1-2.8 0L12.1 25.5a2 2 0 0 1 0-2.8L22.7 12.6z"/><circle class="f" cx="30.8" cy="17.8" r="2.5"/><path class="l" d="M20.5 22.5l5.5 5.5"/>`,
    contract: `${sheet}<path class="l" d="M18.5 20.5h7M18.5 25.5h4"/><circle class="f" cx="29.5" cy="29" r="4.6"/><path class="f" d="M26.8 32.5h5.4v5.5l-2.7-1.8-2.7 1.8z"/>`,
    sales: `<path class="s" d="M13 19.5h22l-1.5 14a2.5 2.5 0 0 1-2.5 2.2H17a2.5 2.5 0 0 1-2.5-2.2z"/><path class="l" d="M18.5 23v-4.7a5.5 5.5 0 0 1 11 0V23"/>`,
  },
  green: {
    product: `<path class="s" d="M24 11.5l11 5.8v13.4l-11 5.8-11-5.8V17.3z"/><path class="l" d="M13.5 17.6L24 23.2l10.5-5.6M24 23.2v12.3"/>`,
    warehouse: `<path class="s" d="M12 20.5L24 13l12 7.5V36H12z"/><path class="l" d="M11.5 20.8L24 13l12.5 7.8"/><path class="f" d="M18 24.5h12v2.6H18zM18 29h12v2.6H18zM18 33.4h12V36H18z"/>`,
    receiving: `<path class="s" d="M13 24h7.5v4.5h7V24H35v9.5a2.5 2.5 0 0 1-2.5 2.5h-17a2.5 2.5 0 0 1-2.5-2.5z"/><path class="l" d="M24 12v11M19 18.3l5 5 5-5"/>`,
    shipping: `<path class="s" d="M11.5 15.5H25.5V31h-14z"/><path class="l" d="M15.3 23.2h6.5M19 20.3l2.9 2.9-2.9 2.9"/><path class="f" d="M27 20.5h5.2a2 2 0 0 1 1.7.9l2.3 3.7c.2.3.3.7.3 1.1V31H27z"/><circle class="f" cx="17.5" cy="32.5" r="3"/><circle class="f" cx="31" cy="32.5" r="3"/>`,
    moving: `<rect class="s" x="11.5" y="19" width="10" height="10" rx="2"/><rect class="s" x="26.5" y="19" width="10" height="10" rx="2"/><path class="l" d="M16.5 14.5h15.5M28.8 11.5l3.2 3-3.2 3M31.5 33.5H16M19.2 30.5l-3.2 3 3.2 3"/>`,
    stocktaking: `<rect class="s" x="13.5" y="13" width="21" height="23.5" rx="2.5"/><rect class="f" x="19" y="10.8" width="10" height="5" rx="1.6"/><path class="l" d="M18.8 26.2l3.7 3.7 7-7.6"/>`,
    packing: `<path class="s" d="M13 20.5h22v13a2.5 2.5 0 0 1-2.5 2.5h-17a2.5 2.5 0 0 1-2.5-2.5z"/><rect class="f" x="11.5" y="13" width="25" height="6.5" rx="1.6"/><path class="l" d="M20.5 25.5h7"/>`,
  },
  violet: {
    production: `<path class="s" d="M21.7 11.5h4.6l.8 3.6 2.3 1 3.1-2 3.3 3.3-2 3.1 1 2.3 3.6.8v4.6l-3.6.8-1 2.3 2 3.1-3.3 3.3-3.1-2-2.3 1-.8 3.6h-4.6l-.8-3.6-2.3-1-3.1 2-3.3-3.3 2-3.1-1-2.3-3.6-.8v-4.6l3.6-.8 1-2.3-2-3.1 3.3-3.3 3.1 2 2.3-1z" transform="translate(24 24) scale(.92) translate(-24 -25.9)"/><circle class="f" cx="24" cy="24" r="4.6"/>`,
    task: `<rect class="s" x="12.5" y="12.5" width="23" height="23" rx="3.2"/><path class="l" d="M17.5 19l1.7 1.7 3-3.2M26 19.5h5M17.5 28l1.7 1.7 3-3.2M26 28.5h5"/>`,
    project: `<rect class="s" x="18.5" y="11.5" width="11" height="8" rx="2"/><path class="sl" d="M24 19.5v4.5M16.5 28v-4h15v4"/><rect class="f" x="11.5" y="28" width="10" height="8" rx="2"/><rect class="f" x="26.5" y="28" width="10" height="8" rx="2"/>`,
    engineering: `<path class="s" d="M11.5 30h25v4a2 2 0 0 1-2 2h-21a2 2 0 0 1-2-2z"/><path class="f" d="M13.5 28.5v-2a10.5 10.5 0 0 1 6.5-9.7v6.2h2.3v-8.5a1.5 1.5 0 0 1 1.5-1.5h.4a1.5 1.5 0 0 1 1.5 1.5V23H28v-6.2a10.5 10.5 0 0 1 6.5 9.7v2z"/>`,
    equipment: `<path class="f" d="M33.5 12.7l-4.7 4.7 1.8 1.8 4.7-4.7a6.8 6.8 0 0 1-8.7 9L17 33.3a2.9 2.9 0 0 1-4.1-4.1l9.8-9.7a6.8 6.8 0 0 1 10.8-6.8z" transform="translate(.6 1)"/><path class="sl" d="M14 14l6.2 6.2M28.5 28.5l5.5 5.5"/>`,
  },
  cyan: {
    supplier: `<path class="s" d="M12 36V21.5l7.5 4.7v-4.7l7.5 4.7v-4.7l2 1.2L30 12.5h4L36 36z"/><path class="f" d="M17 29.5h3.5V33H17zM23 29.5h3.5V33H23zM29 29.5h3.5V33H29z"/>`,
    'card-scan': `<path class="l" d="M12.5 17.5v-2.5a2.5 2.5 0 0 1 2.5-2.5h2.5M30.5 12.5H33a2.5 2.5 0 0 1 2.5 2.5v2.5M35.5 30.5V33a2.5 2.5 0 0 1-2.5 2.5h-2.5M17.5 35.5H15a2.5 2.5 0 0 1-2.5-2.5v-2.5"/><rect class="s" x="15.5" y="17.5" width="17" height="13" rx="1.8"/><circle class="f" cx="20.5" cy="22" r="1.9"/><path class="f" d="M17.5 27.5a3 3 0 0 1 6 0z"/><path class="f" d="M25.5 21h4.5v2h-4.5zM25.5 25h4.5v2h-4.5z"/>`,
    scan: `<path class="l" d="M12.5 18v-3a2.5 2.5 0 0 1 2.5-2.5h3M30 12.5h3a2.5 2.5 0 0 1 2.5 2.5v3M35.5 30v3a2.5 2.5 0 0 1-2.5 2.5h-3M18 35.5h-3a2.5 2.5 0 0 1-2.5-2.5v-3"/><path class="s" d="M17 18h2.5v12H17zM21.5 18H23v12h-1.5zM25 18h3v12h-3zM29.8 18H31v12h-1.2z"/><path class="l" d="M12.5 24h23"/>`,
    quality: `<path class="s" d="M24 11.5l11 4v8.5c0 6.3-4.6 10.6-11 12.8-6.4-2.2-11-6.5-11-12.8v-8.5z"/><path class="l" d="M18.8 24.2l3.7 3.7 7-7.6"/>`,
    analysis: `<path class="s" d="M13 26.5h5V36h-5zM21.5 21h5v15h-5zM30 23.5h5V36h-5z"/><path class="l" d="M13 20l7-6 6 3.5 8.5-5.5"/>`,
    attendance: `<circle class="s" cx="24" cy="24" r="12.5"/><path class="l" d="M24 16.5V24l5 3.5"/>`,
    vehicle: `<path class="s" d="M15.5 21l2.2-6a2.5 2.5 0 0 1 2.3-1.6h8a2.5 2.5 0 0 1 2.3 1.6l2.2 6z"/><path class="f" fill-rule="evenodd" d="M14 20.5h20a2.5 2.5 0 0 1 2.5 2.5v8h-25v-8a2.5 2.5 0 0 1 2.5-2.5zM17 24a1.8 1.8 0 1 0 0 3.6a1.8 1.8 0 1 0 0-3.6zM31 24a1.8 1.8 0 1 0 0 3.6a1.8 1.8 0 1 0 0-3.6z"/><rect class="f" x="13" y="30" width="5" height="5" rx="1.5"/><rect class="f" x="30" y="30" width="5" height="5" rx="1.5"/>`,
  },
  red: {
    returned: `${sheet}<path class="l" d="M20 24.5h6.5a3.8 3.8 0 0 1 0 7.6H21M23 21.2l-3.5 3.3 3.5 3.3"/>`,
    finance: `<circle class="s" cx="24" cy="24" r="12.5"/><path class="l" d="M19.5 17.5L24 23.2l4.5-5.7M24 23.5v8M19.8 24h8.4M19.8 28h8.4"/>`,
    expense: `<path class="s" d="M13 14a2.5 2.5 0 0 1 2.5-2.5h17A2.5 2.5 0 0 1 35 14v22.5l-3.7-2.5-3.6 2.5L24 34l-3.7 2.5-3.6-2.5-3.7 2.5z"/><path class="l" d="M20 16.5l4 4.8 4-4.8M24 21.5v7.5M20.3 22.5h7.4M20.3 26h7.4"/>`,
    invoice: `<path class="s" d="M13 14a2.5 2.5 0 0 1 2.5-2.5h17A2.5 2.5 0 0 1 35 14v22.5l-3.7-2.5-3.6 2.5L24 34l-3.7 2.5-3.6-2.5-3.7 2.5z"/><path class="l" d="M18.5 18.5h11M18.5 23.5h11M18.5 28.5h5.5"/>`,
    notice: `<path class="s" d="M14 20h7l10.5-6.5v21L21 28h-7a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2z"/><path class="l" d="M17.5 28.5l1.7 6.5h3M35 20.5c1.6 2 1.6 5 0 7"/>`,
    warning: `<path class="s" d="M22 13.2a2.3 2.3 0 0 1 4 0l10.3 18.6a2.3 2.3 0 0 1-2 3.4H13.7a2.3 2.3 0 0 1-2-3.4z"/><path class="l" d="M24 19.5v7"/><circle class="f" cx="24" cy="30.8" r="1.8"/>`,
  },
};

/** The buttons of the top bar: lines on a grid of 24. */
export const tools = {
  add: 'M12 5v14M5 12h14',
  scan: 'M4 8.5V6a2 2 0 0 1 2-2h2.5M15.5 4H18a2 2 0 0 1 2 2v2.5M20 15.5V18a2 2 0 0 1-2 2h-2.5M8.5 20H6a2 2 0 0 1-2-2v-2.5M4 12h16',
  save: 'M6 4h9.5l4.5 4.5V18a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2zM8 4v4.5h6V4M7.5 20v-6.5h9V20',
  approve: 'M12 3.8a8.2 8.2 0 1 0 0 16.4 8.2 8.2 0 0 0 0-16.4zM8.4 12.2l2.6 2.6 4.7-5',
  update: 'M4.5 19.5l.9-4.2L16 4.7a1.8 1.8 0 0 1 2.5 0l.8.8a1.8 1.8 0 0 1 0 2.5L8.7 18.6zM14 6.7l3.3 3.3',
  copy: 'M10 8h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-8a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2zM16 8V6a2 2 0 0 0-2-2H6a2 2 0 0 0-2 2v8a2 2 0 0 0 2 2h2',
  print:
    'M7 9V4h10v5M7 17H5.5A1.5 1.5 0 0 1 4 15.5V11a2 2 0 0 1 2-2h12a2 2 0 0 1 2 2v4.5a1.5 1.5 0 0 1-1.5 1.5H17M7 14h10v6H7z',
  delete:
    'M4.5 7h15M9.5 7V4.5h5V7M6.5 7l.8 11.2a2 2 0 0 0 2 1.8h5.4a2 2 0 0 0 2-1.8L17.5 7M10.3 11v5M13.7 11v5',
};
