import { callService } from '@/shell/native';
import CarouselBox from './CarouselBox.vue';
import { field } from './field';
import { FieldControl } from './field-control';

/** The drawings of a design, which are only looked at. */
export class CarouselControl extends FieldControl {
  isChecked = false;

  takeDefaults(): void {}

  get images(): string[] {
    return (this.datas.images || []).map(({ imagesrc = '' }) => imagesrc);
  }

  /** The picture that is shown; empty when there is none. */
  getImg(): string {
    return this.images[0] ?? '';
  }

  openPics(): void {
    callService('ServiceManager', 'QVImageView', [0, 0, 0, 0, this.getImg(), '', 0, this.images]);
  }
}

export default field(CarouselControl, CarouselBox);
