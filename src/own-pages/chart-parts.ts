/** Parts of chart options that charts have in common. */

/** A colour of the theme, which a chart can't take by its name. */
export const themeColour = (name: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim();

/** The text of a tooltip. The library takes a plain text for markup, and names come from outside. */
export const tipText = (text: string) => Object.assign(document.createElement('span'), { textContent: text });
