/**
 * A form whose list shows as cards of fields, one for each row. The server judges what is entered: the page asks it with
 * requests of its own, and takes of the answers what they say of groups, fields and rows.
 */
import { markRaw, toRaw } from 'vue';
import { type FieldCard, fieldCard, joinCards, writeCards } from '@/document/field-cards';
import { type BillValues, nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { completeChange } from '@/document/form-changes';
import { Act, type Question } from '@/document/questions';
import { rowKey, rowKeys } from '@/document/row-key';
import { askToCheck } from '@/document/seen-choices';
import { isSet } from '@/document/values';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import type { FieldRule } from '@/editor/form-place';
import { keepField } from '@/editor/kept-fields';
import { createRoot, takeBill } from '@/editor/page-start';
import { scanTask } from '@/editor/scan-posts';
import { mayPost, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { runsScript, tells } from '@/frame/reply-steps';
import { agrees } from '@/shell/dialogs';
import type { CallbackRecord, Cell, Field, FieldLayout, ListView, PageDocument } from '@/shell/page-document';
import { type Consent, consentValue, isQuestion, readQuestion } from '@/shell/questions';
import { windowDocument } from '@/shell/surface';
import FieldCards from './FieldCards.vue';
import { OpenChoices } from './open-choices';
import { renewGroups, showNotice, takeLayout } from './outcomes';
import { returnedBy } from './report-choices';

const isList = ({ listview }: Field) => Boolean(listview);
const isHidden = ({ dbname, uitype, nshow }: Field) =>
  !isSet(nshow) || dbname === 'spaceBottom' || uitype === 'nullspace';

const rules: FieldRule[] = markRaw([
  { applies: ({ page, field }) => field === (page as Partial<RowsForm>).listField, view: FieldCards },
  { applies: ({ field }) => isHidden(field) },
]);

const events = { listcallback: 'listCallback' } satisfies FieldEvents;

/** Asks what an entry means. */
export interface EntryQuestion extends Question {
  /** The entry is a choice, which the user may take back when the server asks about it. */
  choice?: Choice;
  /** It is about what was scanned: then the user knows what comes. */
  isScan?: boolean;
}

/** An answer after which the server still has to agree "goes on". */
export type TakeAnswer = (answer: PageDocument) => void | 'goes on';

export abstract class RowsForm extends EditorPage {
  override fieldRules = rules;
  override formEvents: Record<string, string> = events;
  /** Fields tell the server themselves what it has to know; elsewhere the page does. */
  readonly fieldsTellServer: boolean = false;
  /** What the fields of the cards tell. */
  abstract cardEvents: Record<string, string>;
  /** What the button below the cards adds, where lines can be added. */
  readonly addText: string = '';
  /** The cards are there even where the server hides their group. */
  readonly alwaysHasCards: boolean = false;
  /** What to scan, as long as there are no cards. */
  readonly hint: string = '';
  /** What the cards come to, beside a button that saves. */
  checkNumber = '';
  save?(): unknown;
  /** There is nothing to enter. */
  isDetail = false;
  /** The cards, one for each row that the user sees. */
  billList: FieldCard[] = [];
  private choices!: OpenChoices;
  /** How often an answer has brought other rows, which the user has to look at. */
  private renewals = 0;

  override start(document: PageDocument) {
    createRoot(this);
    if (!this.fieldsTellServer) Bill.doFieldCallBack = () => {};
    this.pageReady(document);
    window.loadScript?.();
  }
  override pageReady(document: PageDocument) {
    this.qvml = document;
    this.choices = markRaw(new OpenChoices(() => this.fieldsByName()));
    takeBill(this, document.body.bill ?? {});
    this.topbar.privateBtnEvent = true;
    this.showFields();
    if (this.lvw) this.dealPageData(this.lvw);
  }
  /** All fields; the names of those on the cards begin with the keys of their rows. */
  private fieldsByName(): Map<string, Field> {
    joinCards(this.billList, this.lvw?.rows ?? []);
    return new Map([
      ...fieldsOf(this.bill.groups).map((field) => [nameOf(field), field] as const),
      ...this.billList.flatMap((card) =>
        card.map((cell) => [`${card.rowKey} ${cell.dbname}`, cell] as const),
      ),
    ]);
  }
  /** A field shows by one flag here; its component looks at the other, too. */
  private showFields() {
    for (const field of fieldsOf(this.bill.groups)) if (isSet(field.nshow)) field.visible = true;
  }

  // The list

  get listField(): Field | undefined {
    return fieldsOf(this.bill.groups).find(isList);
  }
  get lvw(): ListView | undefined {
    return this.listField?.listview;
  }
  set lvw(list: ListView | undefined) {
    if (this.listField) this.listField.listview = list;
  }
  get billRows(): Cell[][] {
    const rows = this.lvw?.rows ?? [];
    joinCards(this.billList, rows);
    return rows;
  }
  set billRows(rows: Cell[][]) {
    if (this.lvw) this.lvw.rows = rows;
  }
  /** Where the row of a card stands in the list; -1 when it is gone. */
  placeOf(card: FieldCard): number {
    return rowKeys(toRaw(this.billRows)).indexOf(card.rowKey ?? '');
  }
  rowOf(card: FieldCard | undefined): Cell[] | undefined {
    return card && this.billRows[this.placeOf(card)];
  }
  /** What is entered on the cards goes into their rows, but for some fields. */
  writeRows(leaves?: (cell: Field) => boolean) {
    writeCards(this.billRows, this.billList, leaves);
  }
  remove(cards: readonly FieldCard[]) {
    const { billRows } = this;
    const gone = new Set(cards.map((card) => card.rowKey));
    this.billRows = billRows.filter((row) => !gone.has(rowKey(row)));
    this.show(this.billList.filter((card) => !gone.has(card.rowKey)));
  }
  /**
   * Makes the cards of a list, whose rows become those of the form. A field that says the same as before goes on being
   * typed into.
   */
  dealPageData(list: ListView) {
    const before = this.billList;
    list.rows = (list.rows ?? []).filter(Boolean);
    this.billRows = list.rows;
    const cards = this.cardsOf(list);
    cards.forEach((card, position) =>
      card.forEach((cell, place) => (card[place] = keepField(before[position]?.[place], cell))),
    );
    this.show(cards);
  }
  protected show(cards: FieldCard[]) {
    cards.forEach((card, listindex) => card.forEach((cell) => (cell.listindex = listindex)));
    this.billList = cards;
  }
  protected cardsOf(list: ListView): FieldCard[] {
    return list.rows.map((row) => this.cardOf(list, row));
  }
  protected cardOf(list: ListView, row: Cell[]): FieldCard {
    return fieldCard(list, row);
  }
  /** Which fields of a card there are components for. */
  hasComponent(_cell: Field, _place: number): boolean {
    return true;
  }
  add() {}
  /** What stands over the card at a position. */
  cardTitle?(position: number): string;
  /** Whether each card has a button that deletes it. */
  get mayDelete(): boolean {
    return Boolean(this.deleteItem);
  }
  deleteItem?(card: FieldCard): void;

  /** Whether the form may be saved: it holds the rows that the user saw when he tapped. Otherwise he is told. */
  async mayPostAsSeen(): Promise<boolean> {
    const { renewals } = this;
    if (!(await mayPost())) return false;
    if (this.renewals === renewals) return true;
    askToCheck(this.listField?.title ?? '');
    return false;
  }

  /** Posts what saves the form. The server may ask something first. */
  protected postSave(envelope: string): Promise<void> {
    const command = { url: windowDocument()?.url ?? '', envelope, button: {} };
    return runCommand(command, [runsScript, tells]);
  }

  // What the server says

  /**
   * Asks one question after the other: each goes out with what the answers before it have changed. The form isn't saved
   * without the answer, as long as the question is needed.
   */
  async ask(question: EntryQuestion, take: TakeAnswer, isNeeded = () => true) {
    const chosen = question.choice ? this.chosenIn(question.choice) : [];
    let consent: Consent | undefined;
    let asked = '';
    const complete = (posted: BillValues) => {
      this.choices.post(chosen);
      question.complete?.(posted);
      if (consent) posted.set(...consentValue(consent));
    };
    const act = new Act({ envelope: plainEnvelope, ...question, complete }, (answer) => {
      if (isQuestion(answer)) asked = answer;
      if (typeof answer !== 'object') return;
      const list = this.lvw;
      this.choices.settle(() => take(answer));
      if (this.lvw !== list && !question.isScan) this.renewals += 1;
    });
    const ask = async (given?: Consent): Promise<void | 'asked back'> => {
      if (!isNeeded()) return undefined;
      consent = given;
      if ((await act.ask()) !== 'asked back' || !isNeeded()) return undefined;
      const { sign, text } = readQuestion(asked);
      if (await agrees(text)) return ask({ id: sign, value: '1' });
      this.takeBack();
      return 'asked back';
    };
    await completeChange(question.event, () => scanTask(ask));
  }
  /** The names of the fields that a choice has changed. */
  private chosenIn(choice: Choice): string[] {
    const { src, dbname } = choice;
    const taken = returnedBy(choice);
    return this.choices.add((field, name) =>
      src ? toRaw(field) === toRaw(src) || taken.has(name) : name === dbname,
    );
  }
  /** The user refuses the choice about which the server has asked last. */
  protected takeBack() {
    const fields = this.choices.takeBack();
    this.writeRows((cell) => !fields.includes(cell));
  }

  /** Takes what follows from a choice: the server may also say something to the user, and show other groups. */
  protected takeOutcome(answer: PageDocument) {
    const { scripttext, layouts = [] } = answer.body.callback ?? ({} as CallbackRecord);
    showNotice(scripttext);
    for (const { dbname, visible } of layouts) {
      const group = this.bill.groups?.find((one) => one.dbname === dbname);
      if (group && visible !== undefined) group.visible = visible;
    }
    this.loadRefreshData(answer);
  }

  /**
   * Takes an answer. A field that the server marks as updated brings its whole group anew. If the list in it is known, the
   * rows stay as they are.
   */
  loadRefreshData({ body }: PageDocument, isKnown?: (list: ListView) => boolean) {
    if (!body.callback?.layouts) return;
    const list = this.lvw;
    renewGroups(this.bill.groups ?? [], body.callback, (field, layout) => this.takeLayout(field, layout));
    this.showFields();
    if (!this.lvw || this.lvw === list) return;
    if (isKnown?.(this.lvw)) this.lvw = list;
    else this.dealPageData(this.lvw);
  }
  protected takeLayout(field: Field, layout: FieldLayout) {
    takeLayout(field, layout);
  }
}
