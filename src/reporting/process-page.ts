/** The page on which finished work is reported. Each process is a card; a new one comes from a plan. */
import { markRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { addField, CardBuilder } from '@/editor/card-builder';
import { type CardStyles, cardStyles, generalCards, processCards } from '@/editor/card-lists';
import { askAboutCell } from '@/editor/cell-answers';
import { EditorPage } from '@/editor/editor-page';
import { type FieldEvents, formEvents } from '@/editor/field-events';
import { editorRules } from '@/editor/field-rules';
import { formTitled } from '@/editor/form-kind';
import type { FormPlace } from '@/editor/form-place';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage } from '@/frame/reply-steps';
import { addressValue } from '@/shell/addresses';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { CallbackRecord, Cell, Field, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import ProcessAdding from './ProcessAdding.vue';
import { isNewReport, listenForPlan, openPlans } from './process-plans';
import { expectShare, hearOfShares, wageShare } from './wage-share';

/** All that is told of a process stands among its fields. */
class ProcessCards extends CardBuilder {
  protected override readonly hasLines = false;

  protected override placeOther(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    // The text of a serial number stands in the next column.
    if (field.dbname === 'OriSeralNumber') field.text = plainCell(row[place + 1]) as CardField['text'];
    addField(card, field);
  }
}

const LINES = 'ProcessInfoListView';

/** A report has its way to add a process while it is new, or being changed. */
function addsProcess({ page, field }: FormPlace): boolean {
  const state = page.qvml.body.bill?.uistatetext ?? '';
  const isChanged = state.includes(t('修改')) && isSet(field.formathtml);
  return field.dbname === 'ScanfButtonHtml' && isSet(field.nshow) && (isNewReport(page) || isChanged);
}

const shareEvents: FieldEvents<ProcessForm> = { gongxujumpcallback: 'gongxujumpCallback' };
const styles: CardStyles = {
  ...cardStyles,
  [LINES]: {
    ...generalCards,
    events: { ...processCards.events, ...shareEvents, lvwcallback: 'lwvCallback' },
  },
};

/** A form with processes: also one on which a report is approved. */
export class ProcessForm extends EditorPage {
  override cardStyles = styles;
  override fieldRules = markRaw([{ applies: addsProcess, view: ProcessAdding }, ...editorRules]);
  override formEvents = { ...formEvents, ...shareEvents };
  /** The rule for wages whose page was opened last. */
  private shareRule: Field | undefined = undefined;

  override created() {
    super.created();
    hearOfShares((rule) => {
      if (this.shareRule) Object.assign(this.shareRule, wageShare(rule));
    });
  }

  /** The fields of a name. Those with children are looked through, not at. */
  private namedLike(name: string): Field[] {
    return fieldsOf(this.bill.groups)
      .flatMap((field) => (field.children?.length ? field.children : field))
      .filter(({ dbname }) => dbname?.toLowerCase() === name.toLowerCase());
  }

  /** A chosen category is known to the form before the server is asked. */
  override gongxuCallback(field: Field) {
    if (field.dbname === 'CateName') {
      for (const category of this.namedLike('Cateid')) category.value = field.value;
    }
    return super.gongxuCallback(field);
  }

  /** Opens the page on which the wages of a process are shared out. */
  gongxujumpCallback(field: Field): Promise<void> | void {
    if (isBusy()) return undefined;
    this.shareRule = field;
    expectShare();
    const last = (name: string) => addressValue(this.namedLike(name).pop()?.value);
    const process = fieldsOf(this.bill.groups)
      .filter(({ dbname }) => dbname === 'WFPAID' || dbname === 'wfpaid')
      .pop();
    const query =
      `?cateIds=${last('Cateid')}&TaskId=${last('taskId')}` +
      `&wsRole=${addressValue(field.value)}&wfpId=${addressValue(process?.value || process?.defvalue)}`;
    const [own = ''] = (windowDocument()?.url ?? '').split('?');
    const url = own.replace('ProcessReport_Mobile.ashx', `ProcessReportWageShareRole_Mobile.ashx${query}`);
    const envelope = JSON.stringify({ ...field, model: 'bill', action: 'init', session: stored('session') });
    return runCommand({ url, envelope, button: {} }, [nothingCame, opensPage]);
  }

  // A new process

  registerProCbProduct(name?: string) {
    listenForPlan(this, name);
  }
  sdAddProduct() {
    return openPlans(this);
  }
}

export class ProcessReport extends ProcessForm {
  override CardBuilder = ProcessCards;
  readonly consentText = '去核验';

  private get lines(): ListView | undefined {
    return fieldNamed(fieldsOf(this.bill.groups), LINES)?.listview;
  }
  override lwvCallback(cell: Field) {
    const { lines } = this;
    if (!lines) return super.lwvCallback(cell);
    return askAboutCell(
      this,
      cell,
      new Map([
        ['__lvwheaders', JSON.stringify(lines.headers)],
        ['__currrowdata', JSON.stringify(lines.rows[Number(cell.rowindex) || 0])],
      ]),
    );
  }
  /** New cells of one row. */
  override dealLvwDetailData({ newdatas }: CallbackRecord, row: number) {
    const { lines } = this;
    const cells = lines?.rows[row];
    if (!cells) return;
    this.details.writeCards();
    for (const { celldbname, newvalue } of newdatas ?? []) {
      const name = celldbname?.toLowerCase() ?? '';
      const place = lines.headers.findIndex(({ dbname }) => dbname?.toLowerCase() === name);
      if (place >= 0) cells[place] = newvalue;
    }
    window.dealListview?.(this, this.bill.groups ?? []);
  }
}

export const processPage = formTitled('工序汇报', { page: ProcessReport });
