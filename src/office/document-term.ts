/** The days from which and until which a document is valid. */
import { DateRangeControl } from '@/fields/date-control';
import { t } from '@/shell/language';

export class DocumentTerm extends DateRangeControl {
  /** A document may be valid without an end: another field of the group says so. */
  override get isMissing(): boolean {
    const isUnlimited = this.place.pdatas?.some(
      ({ title, value }) => title === t('有效期限') && String(value) === '1',
    );
    return !isUnlimited && super.isMissing;
  }
}
