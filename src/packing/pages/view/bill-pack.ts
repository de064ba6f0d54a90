import { editorScript } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { field } from '@/fields/field';
import PnumBox from '@/fields/PnumBox.vue';
import { PackPrintTemplete, templatePrint } from '@/packing/package-label';
import { PackageQuantity } from '@/packing/package-quantity';
import { type BillChoice, PackingStation } from '@/packing/station';
import StationView from '@/packing/StationView.vue';

const station = () => window.newApp as PackingStation;

openForm(new PackingStation(), StationView, {}, { 'pnum-box': field(PackageQuantity, PnumBox) });
editorScript({
  hooks: {
    btmToolsBtnEvent: (button) => void station().runButton(button),
    onSwitch: (type, bill) =>
      void (String(type) === '3' ? station().switchBill(bill as BillChoice) : station().switchJob()),
  },
  commands: { PackPrintTemplete, templatePrint },
});
