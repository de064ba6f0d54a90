import { openForm, rootFunctions } from '@/editor/open-form';
import RowsFormView from '@/reporting/RowsFormView.vue';
import { vehicleFields } from '@/reporting/vehicle-fields';
import { VehicleReturn } from '@/reporting/vehicle-return';

openForm(new VehicleReturn(), RowsFormView, rootFunctions('commit', 'add'), vehicleFields);
