/** The price and the quantity of a contract's line. They are typed anew, and go to the server when they are left. */
import { StepperControl } from '@/fields/stepper-control';
import { t } from '@/shell/language';
import type { ContractProducts, ProductLine } from './contract-products';

abstract class LineNumber extends StepperControl {
  constructor(
    protected readonly page: ContractProducts,
    protected readonly line: ProductLine,
    member: 'priceAfterTaxPre' | 'num1',
    caption: string,
  ) {
    super({
      caption,
      get value() {
        return line[member];
      },
      set value(value) {
        line[member] = value ?? '';
      },
    });
  }

  override take(text: string): undefined {
    this.datas.value = text;
  }
}

export class LinePrice extends LineNumber {
  constructor(page: ContractProducts, line: ProductLine) {
    super(page, line, 'priceAfterTaxPre', t('产品单价'));
  }
  override get placeholder(): string {
    return t('单价');
  }
  override focus() {
    this.page.onFocusPrice();
    this.clear();
  }
  override format() {
    this.restore();
    void this.page.onInput(this.line);
  }
}

export class LineQuantity extends LineNumber {
  constructor(page: ContractProducts, line: ProductLine) {
    super(page, line, 'num1', t('数量'));
  }
  override less() {
    void this.page.pnumReduce(this.line);
  }
  override more() {
    void this.page.pnumIncrease(this.line);
  }
  override focus() {
    this.page.onInputFocus();
    this.clear();
  }
  override format() {
    this.restore();
    void this.page.onInputChange(this.line);
  }
}
