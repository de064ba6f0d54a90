/** The form on which vehicles are asked for. */
import { type CardStyles, cardStyles, processCards } from '@/editor/card-lists';
import { EditorPage } from '@/editor/editor-page';

export class VehicleForm extends EditorPage {
  override cardStyles: CardStyles = {
    ...cardStyles,
    VehicleDetailsLvw: { ...processCards, add: ['用车车辆', 'listAddCarDetail'] },
  };
}
