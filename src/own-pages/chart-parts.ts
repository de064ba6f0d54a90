/** Parts of chart options that charts have in common. */
import type { LabelLayoutOptionCallbackParams } from 'echarts';

/** A colour of the theme, which a chart can't take by its name. */
export const themeColour = (name: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim();

/** The text of a tooltip. The library takes a plain text for markup, and names come from outside. */
export const tipText = (text: string) => Object.assign(document.createElement('span'), { textContent: text });

/** Runs the line of a slice on under its label, to the label's outer end. The labels stay where they have room. */
export function labelOnLine({ labelRect, labelLinePoints: points }: LabelLayoutOptionCallbackParams) {
  const [start, bend, end] = points ?? [];
  if (start && bend && end) {
    end[0] = end[0]! < start[0]! ? labelRect.x : labelRect.x + labelRect.width;
    bend[1] = end[1] = labelRect.y + labelRect.height + 1;
  }
  return { labelLinePoints: points };
}
