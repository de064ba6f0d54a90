/** What server scripts, fields and bars call on the packing station. */
import type { EditorScript } from '@/editor/editor-script';
import { PackPrintTemplete, templatePrint } from './package-label';
import type { BillChoice, PackingStation } from './station';

const station = () => window.newApp as PackingStation;

export const stationForm: EditorScript = {
  hooks: {
    btmToolsBtnEvent: (button) => void station().runButton(button),
    onSwitch: (type, bill) =>
      void (String(type) === '3' ? station().switchBill(bill as BillChoice) : station().switchJob()),
  },
  commands: { PackPrintTemplete, templatePrint },
};
