/**
 * How people share the wages of a process that they have done together. The server reckons each share: another rule
 * brings the page anew.
 */
import { nameOf } from '@/document/bill-values';
import { eventName } from '@/document/field-callback';
import type { CardCell, FieldCard } from '@/document/field-cards';
import { isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { kindsOf } from '@/fields/field-kinds';
import { formerValue } from '@/fields/former-values';
import { plainEnvelope } from '@/frame/plain-envelope';
import { addressValue, parameterIn } from '@/shell/addresses';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { chosenElement, writeSerial } from './report-choices';
import { processKinds } from './report-kinds';
import { layoutValues, reportValues, withLayout } from './report-values';
import { RowsForm } from './rows-form';

const formEvents: FieldEvents = { listcallback: 'listCallback', applytypecallback: 'listCallback' };
const cardEvents: FieldEvents<WageShareForm> = { listcallback: 'listCallbackList' };

/** The address under another rule. Behind the rule, only what names the process belongs to the page. */
function underRule(address: string, rule: unknown): string {
  const [, start = '', behind = ''] = /^([^]*?)(&wsRole=[^]*)?$/.exec(address) ?? [];
  const kept = ['wfpId', 'TaskId']
    .filter((name) => !parameterIn(start, name))
    .map((name) => parameterIn(behind, name) ?? '');
  return `${start}&wsRole=${addressValue(rule)}${kept.join('')}`;
}

export class WageShareForm extends RowsForm {
  readonly sharesWages = true;
  override reflect = {
    ...processKinds,
    ...kindsOf({
      'num-gongxu1-box': ['numberbox'],
      'select-box': ['selectbox', 'select'],
      'none-box': ['none'],
    }),
  };
  override formEvents = formEvents;
  override cardEvents = cardEvents;
  /** The list as private scripts and requests know it here. */
  get listview(): ListView | undefined {
    return this.lvw;
  }
  /** How often a rule was chosen: only the last one counts. */
  private turns = 0;

  override pageReady(document: PageDocument) {
    this.isDetail = document.body.bill?.uistate === 'details';
    super.pageReady(document);
  }
  override dealPageData(list: ListView) {
    if (this.isDetail)
      for (const header of list.headers) if (header.display === 'editable') header.display = 'readonly';
    super.dealPageData(list);
  }
  protected override cardOf(list: ListView, row: Cell[]): FieldCard {
    const card = super.cardOf(list, row);
    for (const cell of card) this.complete(cell);
    return card;
  }
  private complete(cell: CardCell) {
    // Only plain labels are texts here.
    if (cell.script && !cell.script.includes('<span>')) cell.value = cell.text = '';
    if (cell.uitype === 'numberbox') {
      const places = Number(cell.numbit) || Bill.dot.number || 0;
      cell.value = cell.text = Bill.FormatNumber(cell.value as string, places);
    }
    // The default of its column says nothing of the row.
    cell.defvalue = cell.value;
  }
  override hasComponent({ nshow }: Field): boolean {
    return isSet(nshow);
  }

  /** Another rule was chosen. Other fields tell the server nothing. */
  override listCallback(choice: Choice) {
    const event = choice.callback && eventName(choice as Field);
    if (!event) return undefined;
    const name = choice.dbname ?? '';
    const before = formerValue(fieldNamed(fieldsOf(this.bill.groups), name));
    // The shares of this rule are on the screen, with all that was entered there.
    if (before && String(before.value) === String(choice.v) && !isIncomplete(name)) return undefined;
    const turn = (this.turns += 1);
    const isLast = () => this.turns === turn;
    const values = () => {
      const held = withLayout(event, reportValues({ isFlat: true }));
      held.delete(nameOf(this.listField ?? {}));
      return held.set('__RealDomJSON', chosenElement(choice));
    };
    const url = underRule(windowDocument()?.url ?? '', choice.v);
    const command: [string, string, string, string] = ['Bill', 'init', 'SYSBillFieldCallBack', event];
    return this.ask(
      { event: name, choice, url, command, values },
      (answer) => (isLast() ? this.takeOutcome(answer) : 'goes on'),
      isLast,
    );
  }
  /** A serial number was picked for a row. */
  listCallbackList(picked: Choice & { position?: number }) {
    const card = this.billList[picked.position ?? -1] ?? [];
    const row = this.rowOf(card);
    if (row) writeSerial(this.lvw!, row, card, picked);
  }

  /** The buttons of the top bar save, too. */
  override topBarClick() {
    return this.save();
  }
  override async save() {
    if (!(await this.mayPostAsSeen())) return;
    this.writeRows();
    const values = new Map([...layoutValues(), ...reportValues({ isFlat: true })]);
    await this.postSave(plainEnvelope(values, 'bill', 'init', 'SysBillSave'));
  }
}
