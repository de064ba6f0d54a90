/** What server scripts, fields and bars call on the packing station. */
import type { EditorScript } from '@/editor/editor-script';
import { PackPrintTemplete, templatePrint } from './package-label';
import type { PackingStation } from './station';

const station = () => window.newApp as PackingStation;

export const stationForm: EditorScript = {
  hooks: {
    btmToolsBtnEvent: (button) => void station().runButton(button),
    templatePrint,
  },
  commands: { PackPrintTemplete },
};
