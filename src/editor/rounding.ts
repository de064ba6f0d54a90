/** For private scripts: how their forms write the numbers that the page works out for them. */
import type { EditorScript } from './editor-script';

export const rounding: EditorScript['hooks'] = {
  FormatNumber: (value, places = 0) => Bill.FormatNumber(value, places),
};
