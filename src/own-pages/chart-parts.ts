/** Parts of chart options that charts have in common. */
import type { LabelLayoutOptionCallbackParams } from 'echarts';

/** A colour of the theme, which a chart can't take by its name. */
export const themeColour = (name: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim();

/** The text of a tooltip. The library takes a plain text for markup, and names come from outside. */
export const tipText = (text: string) => Object.assign(document.createElement('span'), { textContent: text });

/** Stands the label of a slice on its line, which runs on to the label's outer end. */
export function labelOnLine({ labelRect, labelLinePoints: points }: LabelLayoutOptionCallbackParams) {
  const [start, , end] = points ?? [];
  if (start && end) end[0] = end[0]! < start[0]! ? labelRect.x : labelRect.x + labelRect.width;
  return { labelLinePoints: points, dy: -labelRect.height / 2 - 2 };
}
