/** The days from which and until which a document is valid. */
import { DateRangeControl } from '@/fields/date-control';

export class DocumentTerm extends DateRangeControl {
  protected override get group() {
    return this.place.pdatas;
  }
}
