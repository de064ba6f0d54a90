/*
 * Opens the packing station with its view and with the boxes for links and quantities, then adds
 * the hooks and commands by which buttons and server scripts reach it.
 */
import { editorScript } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { field } from '@/fields/field';
import PnumBox from '@/fields/PnumBox.vue';
import { billLink } from '@/packing/bill-link';
import { PackageQuantity } from '@/packing/package-quantity';
import { PackingStation } from '@/packing/station';
import { stationForm } from '@/packing/station-form';
import StationView from '@/packing/StationView.vue';

openForm(
  new PackingStation(),
  StationView,
  {},
  {
    'link-box': billLink,
    'pnum-box': field(PackageQuantity, PnumBox),
  },
);
editorScript(stationForm);
