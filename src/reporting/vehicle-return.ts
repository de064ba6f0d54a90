/** Vehicles that were lent out are given back: each has a card with what there is to say about it. */
import type { CardCell, FieldCard } from '@/document/field-cards';
import { cellNamed, showCell } from '@/document/field-cards';
import type { FootButton } from '@/editor/save-buttons';
import { kindsOf } from '@/fields/field-kinds';
import { mayPost } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { ListView, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { processCards } from './process-cards';
import { addProcess } from './process-rows';
import { processKinds } from './report-kinds';
import { defaultsFirst, layoutValues, reportValues } from './report-values';
import { RowsForm } from './rows-form';

const kinds = {
  ...processKinds,
  ...kindsOf({
    'select-box': ['selectbox', 'select'],
    'num-box': ['numberbox'],
    'date-box': ['datetimebox'],
    'none-box': ['none'],
  }),
};

/** Whoever has a task keeps it. */
const givenOut = ['WFPAID', 'Cateid', 'MachineID'];
const isGivenOut = ({ dbname = '' }: CardCell) => givenOut.includes(dbname);

export class VehicleReturn extends RowsForm {
  override reflect = kinds;
  override readonly fieldsTellServer = true;
  override formEvents = {};
  override cardEvents = {};
  override addText = '';

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    // Who asks to return vehicles has those that were lent.
    if (this.topbar.topbarTitle !== t('返还申请')) this.addText = '新增';
  }

  // The vehicles

  protected override cardsOf(list: ListView): FieldCard[] {
    const cards = processCards(list);
    cards.forEach((card, place) => {
      const hasTask = Number(cellNamed(list, list.rows[place], 'TaskID')) > 1;
      for (const cell of card) {
        showCell(cell, true);
        if (hasTask && isGivenOut(cell)) cell.display = 'disedit';
      }
    });
    return cards;
  }
  override cardTitle(position: number) {
    return `车辆${position + 1}`;
  }
  override add() {
    addProcess(this);
    const added = this.billList[this.billList.length - 1] ?? [];
    for (const cell of added.filter(isGivenOut)) cell.display = this.lvw!.headers[cell.index!]!.display;
  }
  override get mayDelete() {
    return this.billList.length > 1;
  }
  override async deleteItem(card: FieldCard) {
    if (await agrees(t('确定要删除当前车辆信息吗？'))) this.remove([card]);
  }

  // Giving them back

  override get footButtons(): FootButton[] {
    return [{ text: t('提交'), run: () => void this.commit() }];
  }
  override topBarClick() {
    return maySave(Bill) ? this.commit() : undefined;
  }
  async commit(): Promise<void> {
    if (!(await mayPost())) return;
    this.writeRows();
    const values = new Map([...reportValues({ order: defaultsFirst }), ...layoutValues()]);
    await this.postSave(plainEnvelope(values, 'bill', 'init', 'SysBillSave'));
  }
}
