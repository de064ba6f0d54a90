/** Fields of a count with rules of their own. */
import { isEmpty } from '@/document/values';
import { noteCount } from '@/fields/card-row';
import { field } from '@/fields/field';
import InputRow from '@/fields/InputRow.vue';
import { LinkControl } from '@/fields/link-control';
import LinkBox from '@/fields/LinkBox.vue';
import { NumberControl } from '@/fields/number-control';
import type { Value } from '@/fields/number-input';
import type { Picker } from '@/fields/picker';
import { specialLink } from '@/fields/special-links';

/** A counted quantity can be taken back: a line that is left without one is still to be counted. */
export class CountedQuantity extends NumberControl {
  /** Takes the note back that a number was typed. */
  private forget: (() => void) | undefined = undefined;

  validate(): void {
    super.validate();
    const { datas, place } = this;
    this.forget?.();
    this.forget = isEmpty(datas.value) ? undefined : noteCount(datas, place.index);
  }

  restore(): void {
    this.draft = undefined;
  }

  finished(value: Value): Value {
    return isEmpty(value) ? value : super.finished(value);
  }
}

/** The page asks first, since another warehouse clears what was counted. */
class CountedWarehouse extends LinkControl {
  protected show({ document, url }: Picker): void {
    app.sendMessage('ckSwitckMsg', [document, url]);
  }
}

/** A quantity on the form, or on the page of a line. */
export const lineFields = {
  'num-box': field(NumberControl, InputRow, ({ dbname }) =>
    dbname === 'num2' ? CountedQuantity : undefined,
  ),
};

export const countFields = {
  ...lineFields,
  'link-box': field(LinkControl, LinkBox, (datas) =>
    datas.dbname === 'PdwarehouseId' ? CountedWarehouse : specialLink(datas),
  ),
};
