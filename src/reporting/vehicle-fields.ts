/** Fields on the cards of vehicles, each of which has its own button to delete it. */
import { field } from '@/fields/field';
import NoneBox from '@/fields/NoneBox.vue';
import { NoneControl } from '@/fields/none-control';

class VehicleText extends NoneControl {
  get canDelete(): boolean {
    return false;
  }
}

export const vehicleFields = { 'none-box': field(VehicleText, NoneBox) };
