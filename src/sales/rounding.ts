/** How forms of sales write the numbers that the page works out for them. */
import type { EditorScript } from '@/editor/editor-script';

export const rounding: EditorScript['hooks'] = {
  FormatNumber: (value, places = 0) => Bill.FormatNumber(value, places),
};
