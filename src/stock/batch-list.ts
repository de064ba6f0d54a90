/**
 * The page on which a line of goods that go out gets its batches: which of them, and how much of each. It is a bill
 * whose rows are shown as a list; searching and sorting are questions to the server, which gives the rows anew.
 */
import { toRaw } from 'vue';
import { DetailLine } from '@/document/detail-rows';
import { askServer, callbackOf, type Question } from '@/document/questions';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf, heldBy, lastNamed } from '@/document/form-fields';
import { withoutNoise } from '@/document/numbers';
import { type Command, expectClose, isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runScript, runsScript } from '@/frame/reply-steps';
import { BillList } from '@/list/bill-list';
import type { SearchAnswer } from '@/list/search-bar';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { BatchQuantity, withPlaces } from './batch-quantity';

const TICKS = '@allselectcol';
const QUANTITY = 'num1';
const orderFields = ['rkrqOrderField', 'scrqOrderField', 'yxrqOrderField', 'phOrderField'];
const topFields = ['sort1', 'num1', 'num2'];

/** One batch that lies in the warehouse. */
export interface Batch {
  line: DetailLine;
  isTaken: boolean;
  quantity: BatchQuantity;
  /** What the server says against it. */
  problem: string;
}

/** A cell that names another document. */
interface Linked {
  value?: string;
  url?: string;
}

export class BatchList extends BillList {
  batches: Batch[] = [];
  /** What is taken of all batches. */
  total: string | number = 0;

  get isSearch(): boolean {
    return true;
  }
  get isSort(): boolean {
    return this.sortData.sorts.length > 0;
  }

  listen(): void {
    app.addMessageEvent<SearchAnswer>(this.searchEventName, ({ keywords = '' }) => this.search(keywords));
    const show: Window['SVR_ShowCellsVerifyInfo'] = (_list, places, _column, text = '') =>
      this.showProblems(String(places).split(','), text);
    Object.assign(window.ListView, { SVR_ShowCellsVerifyInfo: show, SVR_ShowCellsVerifyInfoAndScroll: show });
  }

  pageReady(document: PageDocument): void {
    super.pageReady(document);
    this.sortData.sorts = this.fieldsNamed(orderFields).map((fie) => ({
      name: fie.title ?? '',
      val: ['1', '-1'],
      selVal: String(fie.value) === '1' ? 0 : String(fie.value) === '-1' ? 1 : '',
      fie,
    }));
  }

  private fieldsNamed(names: string[]): Field[] {
    return fieldsOf(this.bill.groups).filter(({ dbname = '' }) => names.includes(dbname));
  }

  /** How much is to be taken, and how much of that is left. */
  get topArr(): Field[] {
    return this.fieldsNamed(topFields);
  }

  // The batches

  getList(): void {
    const list = fieldNamed(fieldsOf(this.bill.groups), 'ku')?.listview;
    // What it brings for the server goes with each request.
    if (list) this.listview = list;
    const headers = list?.headers ?? [];
    const rows = (list?.rows ?? []).filter(Boolean);
    const { title } = headers.find(({ dbname }) => dbname === QUANTITY) ?? {};
    this.batches = rows.map((row) => {
      const line = new DetailLine(headers, row);
      const taken = line.get(QUANTITY);
      const quantity = new BatchQuantity(title, taken, (...entry) => this.takeQuantity(line, ...entry));
      return { line, isTaken: Number(taken) > 0, quantity, problem: '' };
    });
    this.countRows(rows.length);
    this.addUp();
  }

  private takeQuantity(line: DetailLine, quantity: string | number, isLeft: boolean): void {
    const batch = this.batches.find((batch) => toRaw(batch.line) === line);
    if (!batch) return;
    // What the server has said was about another quantity.
    if (Number(quantity) !== Number(batch.line.get(QUANTITY))) batch.problem = '';
    batch.line.set(QUANTITY, quantity);
    if (isLeft) batch.isTaken = true;
    this.addUp();
    // The user has been told of a failure by then; the next input that is left asks again.
    if (isLeft && this.passedOver) this.renew(this.passedOver).catch(console.warn);
  }

  tick(batch: Batch): void {
    batch.isTaken = !batch.isTaken;
    this.addUp();
  }

  get areAllTaken(): boolean {
    return this.batches.length > 0 && this.batches.every(({ isTaken }) => isTaken);
  }

  tickAll(isTaken = !this.areAllTaken): void {
    for (const batch of this.batches) batch.isTaken = isTaken;
    this.addUp();
  }

  /** The form says what is taken and what is left, too. */
  private addUp(): void {
    const taken = this.batches.filter(({ isTaken }) => isTaken);
    const sum = taken.reduce((sum, { line }) => sum + (Number(line.get(QUANTITY)) || 0), 0);
    this.total = withPlaces(withoutNoise(sum));
    for (const { line, isTaken } of this.batches) line.set(TICKS, isTaken ? 1 : 0);
    const fields = fieldsOf(this.bill.groups);
    const wanted = Number(heldBy(fieldNamed(fields, QUANTITY))) || 0;
    const set = (name: string, value: Field['value']) => {
      const field = fieldNamed(fields, name);
      if (field) field.value = field.text = value;
    };
    set('num2', withPlaces(withoutNoise(wanted - sum)));
    set('num3', this.total);
  }

  private showProblems(places: string[], text: string): void {
    const texts = text.includes('|@@|') ? text.split('|@@|') : [text];
    this.batches.forEach((batch, place) => (batch.problem = texts[places.indexOf(String(place))] ?? ''));
  }

  /** The name of a document, and where it lies. */
  linked({ line }: Batch, column: string): Linked {
    const cell = line.get(column);
    return parseJson<Linked | null>(cell) ?? { value: String(cell ?? '') };
  }

  open({ url }: Linked): Promise<void> | void {
    if (!url || isBusy()) return undefined;
    const { model, action } = this.qvml.body;
    return runCommand(
      { url: window.getvirurl(url), envelope: window.getParams({}, model, action), button: {} },
      [nothingCame, opensPage],
    );
  }

  // Questions to the server

  async search(keyword: string): Promise<void> {
    this.setSearchKey(keyword);
    this.searchData.val = keyword;
    const field = fieldNamed(fieldsOf(this.bill.groups), 'scanfbox');
    if (!field) return;
    field.value = field.text = keyword;
    await this.renew(field);
  }

  async sortChange(order?: string, place = 0): Promise<void> {
    const { sorts } = this.sortData;
    for (const option of sorts) {
      const isChosen = option === sorts[place];
      const { fie } = option as { fie?: Field };
      if (fie) fie.value = isChosen ? order : '0';
      if (!isChosen) option.selVal = '';
    }
    const { fie } = sorts[place] as { fie?: Field };
    if (fie) await this.renew(fie);
  }

  /** The batches stay in their places while one is typed for, and while they are saved: the answer names them by these. */
  private get areHeld(): boolean {
    return this.isSaving || this.batches.some(({ quantity }) => quantity.isFocused);
  }
  private isSaving = false;
  /** What the server was asked when its answer found them held. It is asked again once the input is left. */
  private passedOver?: Field;

  /** The server gives the batches anew, with what is taken of them. */
  private async renew(field: Field): Promise<void> {
    const event = eventName(field);
    if (!event) return;
    const command: Question['command'] = ['Bill', 'init', 'SYSBillFieldCallBack', event];
    await askServer({ event: 'batches', command }, (answer) => {
      this.passedOver = this.areHeld ? field : undefined;
      if (this.passedOver) return;
      const { scripttext, newbill } = callbackOf(answer) ?? {};
      runScript(scripttext);
      const renewed = lastNamed(fieldsOf(newbill?.groups), 'ku');
      if (!renewed) return;
      for (const group of this.bill.groups ?? []) {
        group.fields = group.fields.map((field) => (field.dbname === 'ku' ? renewed : field));
      }
      this.getList();
    });
  }

  async save(): Promise<void> {
    if (isBusy()) return;
    const { total, cbName } = this;
    if (!Number(total)) {
      ui.toast(t('指定数量不能为0!'));
      this.tickAll(false);
      return;
    }
    const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'Bill', 'init', 'SysBillSave');
    const command: Command = { url: windowDocument()?.url ?? '', envelope, button: {} };
    this.isSaving = true;
    await runCommand(command, [
      nothingCame,
      ({ script }) => {
        if (!script.includes('assignSuccess')) return undefined;
        const answer = { cbModel: 'assignKu', text: t('已指定') + total, value: total };
        app.sendMessage(cbName, answer);
        expectClose();
        ui.close();
        return 'ends';
      },
      runsScript,
    ]).finally(() => (this.isSaving = false));
  }
}
