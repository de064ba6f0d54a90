/** What the forms of stocktaking have in common: their lines, and how products join them. */
import { markRaw, toRaw } from 'vue';
import { type CardField, type DetailCard, DetailLine } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { type CardListStyle, generalCards } from '@/editor/card-lists';
import { createBuilder, showCards } from '@/editor/detail-cards';
import DetailLines from '@/editor/DetailList.vue';
import { EditorPage } from '@/editor/editor-page';
import { editorRules } from '@/editor/field-rules';
import { type FieldRule, type FormPlace, isNamed } from '@/editor/form-place';
import { hideColumns, setColumnVisibility, takeBill } from '@/editor/page-start';
import { scanTask } from '@/editor/scan-posts';
import { holdTaps, isBusy } from '@/frame/commands';
import { t } from '@/shell/language';
import type { BillRecord, Field, ListView, PageDocument } from '@/shell/page-document';
import { takeEditedLine } from './edited-line';

declare global {
  interface FormHooks {
    /** Called when the page has made its cards, which the script may change. */
    dealPandianList?(): void;
  }
}

export const LINES = 'detailInfoListView';

const isButtons = isNamed('ScanfButtonBG', 'Buttons');
/** Where there are buttons for adding lines, the cards stand below these. */
const hasButtons = ({ page, group }: FormPlace) =>
  group.fields.some((field, index) => isButtons({ page, group, field, index }));

const fieldRules: FieldRule[] = markRaw([
  { applies: isButtons, view: DetailLines },
  { applies: (place) => isNamed(LINES)(place) && hasButtons(place) },
  { applies: isNamed(LINES), view: DetailLines },
  ...editorRules,
]);

/** How far the books were wrong. */
function differenceColour({ title, value }: CardField): string | undefined {
  if (title !== t('盈亏数量')) return undefined;
  return { '1': '#10A859', '-1': '#ED343E', '0': '#686873' }[String(Math.sign(Number(value)) + 0)];
}

export const lineCards: CardListStyle = { ...generalCards, colour: differenceColour };

export class StocktakingPage extends EditorPage {
  override fieldRules = fieldRules;
  override choicesFillForm = true;
  override keepsNewChoices = true;
  override takesOnlyUpdated = true;
  override keepsGroups = true;
  /** It would reach lines under another tab. */
  override readonly hasEditBar = false;
  /** How many of the buttons at the foot are shown. */
  protected readonly buttonCount: number = 2;
  /** The line that is open on a page of its own. */
  private edited: DetailCard | undefined = undefined;

  get warehouse(): Field['value'] {
    return fieldNamed(fieldsOf(this.bill.groups), 'PdwarehouseId')?.value ?? '';
  }

  override start(document: PageDocument) {
    hideColumns(document.body.bill?.groups ?? []);
    this.created();
    window.loadScript?.();
    this.pageReady(document);
    window.LoadZdyInfo?.();
  }
  override created() {
    super.created();
    app.addMessageEvent<PageDocument | undefined>('pandian_add_row', (answer) => {
      const callback = answer?.body?.callback;
      // Without one there is nothing to add, and the lines stay.
      if (callback) window.dealListview?.(this, [], callback);
    });
    app.addMessageEvent<[BillRecord]>('refreshListItem', ([bill]) => {
      const { details } = this;
      const edited = details.current(this.edited);
      // The view follows what is changed on the card of the list itself.
      const card = edited && details.cards[details.position(edited)];
      if (card) this.takeLine(card, bill);
    });
  }
  override pageReady(document: PageDocument) {
    const { bill = {} } = document.body;
    this.qvml = document;
    takeBill(this, bill);
    this.topbar.tools = [];
    const btns = (bill.cmdbuttons ?? []).slice(0, this.buttonCount);
    this.bottomTools = { info: {}, btns, onlyHasBtns: true };
    window.addSacnTools?.();
  }
  /** The server has made the list anew. What has joined since it was asked stays, in the new columns. */
  protected renewList(made: ListView) {
    const { details } = this;
    if (toRaw(made) === toRaw(details.list)) return;
    setColumnVisibility(made);
    details.writeCards();
    const kept = details.rows.filter(Boolean).map((row) => {
      const line = new DetailLine(details.list!.headers, row);
      return made.headers.map(({ dbname = '' }) => line.get(dbname) ?? '');
    });
    made.rows = [...(made.rows ?? []), ...kept];
    showCards(this, details, createBuilder(this, made).build(made.rows));
  }
  override valuesWithRow() {
    const values = Bill.NetVerGetBillCBParams();
    // The product has a title, too.
    values.delete('title');
    return values;
  }
  override async toEdit(card: DetailCard, position: number) {
    // A tap that doesn't count leaves the line that is being opened.
    if (isBusy()) return;
    this.edited = card;
    // Codes that are still on their way may count for the line.
    await holdTaps(() => scanTask(async () => {}));
    await super.toEdit(card, position);
  }
  /** A line comes back as it was edited. */
  takeLine(card: DetailCard, bill: BillRecord) {
    takeEditedLine(this.details, card, bill);
  }
}
