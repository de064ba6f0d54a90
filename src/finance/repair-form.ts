/** The form on which an order for a repair is handled: which parts it took, and who goes on with it. */
import { markRaw } from 'vue';
import type { CardItem, RowTable } from '@/cards/card';
import { textOf } from '@/cards/row-cards';
import { fieldsOf } from '@/document/form-fields';
import { fieldEvent } from '@/document/questions';
import type { Choice } from '@/editor/field-answers';
import type { FieldRule } from '@/editor/form-place';
import { formKinds, kindsWithout } from '@/fields/field-kinds';
import { withParameter } from '@/shell/addresses';
import type { BillRecord, Field, Group, PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import FieldRemark from './FieldRemark.vue';
import { closesForLists } from './finance-form';
import { FormWithLines } from './form-with-lines';

const fieldRules: FieldRule[] = markRaw([
  { applies: ({ page, group }) => (page as RepairForm).hasLines(group) },
  { applies: ({ field }) => field.id === 'NextNodetxt', view: FieldRemark },
]);

const pageAddress = () => currentWindow()?.url ?? '';

const CHANGE = 'sys.bill.action.callback.change:';

function callbackAddress(): string {
  const url = window.getvirurl(pageAddress());
  const isNamed = !url.includes('?') || url.includes('__msgid=');
  return isNamed ? url : withParameter(url, '__msgid=sysfieldcallback');
}

export class RepairForm extends FormWithLines {
  override reflect = {
    ...kindsWithout(formKinds, 'discntbitbox', 'none'),
    source: 'link-box',
    ScanfButtonBG: 'detail-buttons',
  };
  override formEvents = { applytypecallback: 'applyCallback' };
  override fieldRules = fieldRules;
  override linesTitle = '新增配件';

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.id === 'allmoney' || field.id === 'allnum') field.display = 'readonly';
    }
  }
  /** The fields check themselves. */
  override commitBillVeriffields() {
    return window.commitBillVeriffields();
  }

  /** A part, and how much of it. */
  override dealProductMx({ source }: Field = {}): CardItem[][] {
    const { rows = [] } = (source?.table ?? {}) as RowTable;
    return rows.map(([name, ...others]) => {
      const amount = others.slice(0, 2).map(textOf).join('');
      return [textOf(name), amount].map((text) => ({ text, isWritten: true }));
    });
  }
  protected override get linesSource() {
    if (this.bill.uitype !== 'bill.repair.dealWith') return super.linesSource;
    const order = /repID=([^&]*)/.exec(pageAddress())?.[1] ?? 0;
    return {
      address: `mobilephone/salesmanage/repair/DealWith_refresh.asp?repID=${order}`,
      take: (groups: Group[]) => this.billrefreshdoRefreshRepairWithmx(groups),
    };
  }
  billrefreshdoRefreshRepairWithmx([group]: Group[]) {
    const [list] = group?.fields ?? [];
    for (const { id, fields } of this.bill.groups ?? []) {
      if (list && id === 'listInfo') fields.splice(0, 1, { ...list });
    }
  }

  // Choices

  override applyCallback(choice: Choice): Promise<void> | void {
    const { url, action = '', cmdkey } = choice as ToolButton;
    const { model = '', action: own = '' } = this.qvml.body;
    if (url) {
      if (cmdkey) return super.applyCallback(choice);
      return this.tellOfChoice({ ...fieldEvent(own), url: window.getvirurl(url) }, (answer) =>
        this.takeGroup(answer),
      );
    }
    if (!action) return undefined;
    const event = action.slice(action.indexOf(CHANGE) < 0 ? 0 : action.indexOf(CHANGE) + CHANGE.length);
    const question = fieldEvent(event);
    const command = cmdkey && ([model, event, app.actionReflect[cmdkey]] as const);
    return this.tellOfChoice(
      {
        ...(command ? { event, command: [...command] } : question),
        url: callbackAddress(),
        news: ({ body }) => ({ newbill: { groups: body?.bill?.groups } }),
      },
      (answer) => this.callbackUpdateFields(answer),
    );
  }
  /** Each group has at most one field that the server makes anew. */
  callbackUpdateFields({ body }: PageDocument) {
    for (const made of fieldsOf(body?.bill?.groups)) {
      for (const { fields } of this.bill.groups ?? []) {
        const place = fields.findIndex(({ id }) => id === made.id);
        if (place >= 0) fields.splice(place, 1, { ...made });
      }
    }
  }

  // Saving

  protected override get closes() {
    return closesForLists;
  }
  override async getbilldata(address?: string) {
    if (address) await super.getbilldata(address);
  }
  protected override opensAnew(bill: BillRecord) {
    return !bill.id || super.opensAnew(bill);
  }
}
