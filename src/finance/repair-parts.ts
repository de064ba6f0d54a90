/** The list on which the parts are ticked that a repair takes, with how many of each. */
import { markRaw, toRaw } from 'vue';
import { fillAddress } from '@/cards/row-cards';
import { leadingNumber } from '@/document/numbers';
import type { Field } from '@/shell/page-document';
import { type AmountRow, type LaidOutRow, type Own, placed } from './check-rows';
import { CHANGED } from './detail-check-replies';
import { DetailChecks } from './detail-checks';
import PartLine from './PartLine.vue';

export interface PartRow extends AmountRow {
  /** Empty on lists of other things. */
  pNum: Field & { unitname?: string };
}

const parts = { title: 1, name: 3 };
const QUANTITY = 5;
const UNIT = 6;

export class RepairParts extends DetailChecks {
  override cardView = markRaw(PartLine);
  override ticksByLine = false;
  protected override countLabel = '已选';

  /** The texts of this page aren't translated. */
  override says(text: string): string {
    return text;
  }
  protected override get news() {
    return { tick: [CHANGED], all: [CHANGED], deletion: [CHANGED] };
  }

  get hasParts(): boolean {
    return this.isNamed(this.topbar.topbarTitle, '配件明细');
  }
  protected override get total() {
    return this.hasParts ? this.selectNums : this.selectMoney;
  }

  protected override lineOf(row: LaidOutRow): Own<PartRow> {
    const line = super.lineOf(row) as Own<AmountRow>;
    if (!this.hasParts) return { ...line, pNum: {} };
    const { cells, cell, fields, texts } = row;
    const { url } = fields[QUANTITY] ?? {};
    const unit = texts[UNIT] ?? '';
    const pNum = {
      value: leadingNumber(texts[QUANTITY]) || 0,
      url: url && fillAddress(url, cell),
      unit,
      unitname: unit,
    };
    return { ...line, ...placed(texts, parts), id: String(cells[0] ?? ''), pNum };
  }

  /** The server keeps each quantity; one after the other, so that the last one counts. */
  async sumvUpdate(quantity: Field) {
    const { url, value } = quantity;
    const address = window.getvirurl(url);
    const send = async () => {
      const answer = await this.inTurn(() => this.post(url, { newNum: value }));
      this.isUntold = true;
      await ui.CQVMLPageHandle(answer, address);
    };
    const lines = (this.lines as PartRow[]).filter(({ pNum }) => toRaw(pNum) === toRaw(quantity));
    await this.keepEntry('quantity', send, lines);
  }
}
