/** The serial numbers of a counted line: more are added to a surplus, those of a shortage are unticked. */
import { t } from '@/shell/language';
import { type SerialNumber, SerialPage } from './serial-page';

export class SurplusPage extends SerialPage {
  fullNotice = '序列号数量不可超过盘盈数量';

  private get status(): number {
    return Number(this.data.pandianSatus);
  }

  fill(): void {
    super.fill();
    for (const entry of this.entries) entry.isTicked = this.status !== 0;
  }

  get canAdd(): boolean {
    return this.status === 1;
  }

  get canTick(): boolean {
    return this.status === -1;
  }

  get canConfirm(): boolean {
    return this.status !== 0;
  }

  canRemove({ isOld }: SerialNumber): boolean {
    return !isOld || Boolean(this.data.isEdit);
  }

  confirm(): void {
    const isTooMany = this.canAdd && this.entries.length > this.most;
    if (isTooMany) ui.toast(t('序列号数量不允许大于盘盈数量!'));
    else this.answer();
  }
}
