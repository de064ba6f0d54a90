/**
 * Forms whose lines are entered on pages of their own. When these tell of a change, the form fetches its lines and totals
 * anew. A choice may bring a group of fields of its own.
 */
import { markRaw } from 'vue';
import type { CardItem, RowTable } from '@/cards/card';
import { cellReader, layoutItem } from '@/cards/row-cards';
import { enteredSince } from '@/document/entered-since';
import { completeChange } from '@/document/form-changes';
import { type Question, tellServer } from '@/document/questions';
import { takeIntoForm } from '@/document/seen-choices';
import type { Choice } from '@/editor/field-answers';
import type { FieldRule } from '@/editor/form-place';
import type { FootButton } from '@/editor/save-buttons';
import { expectClose, type ReplyStep, runCommand } from '@/frame/commands';
import { closes, nothingCame, runScript } from '@/frame/reply-steps';
import { openMore, ownEnvelope } from '@/frame/server-links';
import { toolLabel } from '@/frame/tools';
import { refuseAnswer } from '@/own-pages/service';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { BillRecord, Field, Group, PageDocument, ToolButton } from '@/shell/page-document';
import { pause } from '@/shell/pause';
import { renewOn } from '@/shell/refresh';
import { currentWindow } from '@/shell/surface';
import { FinanceForm, refreshLists } from './finance-form';

/** The lines of a group, with the buttons that lead to the pages on which they are entered. */
export interface LinesGroup extends Group {
  bar?: ToolButton;
}

const CHANGED = 'RefreshBillPageList';

/** The pages on which lines are entered and ticked: they renew themselves, or close. */
function tellLinePages(): void {
  app.sendMessage(CHANGED);
  app.sendMessage('CloseEditMXList');
}

const tellsLinePages: ReplyStep = ({ message }) => {
  if (message?.target === 'close') tellLinePages();
};

/** The forms that lie below their lines: they aren't opened once more. */
const addForms = [
  'mobilephonefinancemanageapplyadd_bill',
  'mobilephonefinancemanageemployadd_bill',
  'mobilephonefinanceManageexpenditureadd_bill',
];

const linesAlone: FieldRule[] = markRaw([
  { applies: ({ page, group }) => (page as FormWithLines).hasLines(group) },
]);

/** Where the lines of a form come from, and what is done with them. */
export interface LinesSource {
  address: string;
  /** Gets the groups of the answer, and the fields that were changed since it was asked for. */
  take(groups: Group[], entered: Field[]): void;
  /** The server is told which lines have changed. */
  isTold?: true;
}

const below = (folder: string) => `mobilephone/financemanage/${folder}/add_refresh.asp`;

const ask = latest();

export class FormWithLines extends FinanceForm {
  override fieldRules = linesAlone;
  /** Tools at the foot of the form of a single line. */
  bottomBar: ToolButton[] = [];
  /** A word in the title of the group with the lines. */
  linesTitle = '明细';

  override created() {
    super.created();
    renewOn(CHANGED, (lines) => this.billrefreshrefreshList(lines));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.pageType = document.header.version === 'net' ? 'listview' : 'source';
    if (this.bill.uitype !== 'bill.mxedit.add') return;
    const { tools } = this.topbar;
    this.bottomBar = tools.slice(0, 2);
    this.topbar.tools = tools.slice(2, 3);
  }
  override get footButtons(): FootButton[] | undefined {
    if (!this.bottomBar.length) return undefined;
    return this.bottomBar.map((tool, place) => ({
      text: toolLabel(tool),
      run: () => void this.topBarClick(tool),
      isSecondary: place > 0,
    }));
  }

  // Lines

  hasLines({ caption, title }: Group): boolean {
    return [caption, title].some((text) => text?.includes(t(this.linesTitle)));
  }
  /** What the lines of a list say. */
  dealProductMx({ source }: Field = {}, _group = ''): CardItem[][] {
    const table = source?.table as RowTable | undefined;
    return this.pageType === 'source' && table ? linesIn(table) : [];
  }
  toMorePage(link: ToolButton) {
    return openMore(link);
  }
  protected get linesSource(): LinesSource | undefined {
    const takeTotals = (groups: Group[]) => this.billrefreshdoRefreshApplyList(groups);
    switch (this.bill.uitype) {
      case 'bill.paysq.add':
        return { address: below('apply'), take: takeTotals };
      case 'bill.f_pay.add':
        return { address: below('employ'), take: takeTotals };
      case 'bill.paybx.add':
        return {
          address: below('expenditure'),
          take: (groups, entered) => this.billrefreshdoRefreshExpenditureList(groups, entered),
          isTold: true,
        };
    }
    return undefined;
  }
  /** The form isn't saved before it has the lines that were changed. */
  async billrefreshrefreshList(lines?: unknown) {
    const source = this.linesSource;
    if (!source) return;
    const { model, action } = this.qvml.body;
    await completeChange(CHANGED, () => {
      const before = Bill.NetVerGetBillCBParams();
      const envelope = window.getParams(source.isTold && { mxid: lines }, model, action);
      const url = window.getvirurl(source.address);
      return ask(postWithoutAsking(url, envelope, { unguarded: true }), ({ body }) => {
        const groups = body?.bill?.groups ?? refuseAnswer(body);
        takeIntoForm(() => source.take(groups, enteredSince(before)));
      });
    });
  }
  /** The list comes with the totals of its lines: their amount, and the number of sheets. */
  billrefreshdoRefreshApplyList([group]: Group[]) {
    const [list] = group?.fields ?? [];
    const [amount = '', sheets = ''] = String(list?.value || '0||0').split('||');
    for (const field of this.bill.groups?.[0]?.fields ?? []) {
      if (field.id === 'allmoney') field.value = field.text = amount;
      if (field.id === 'allnum') field.value = field.text = sheets;
    }
    this.takeLines([group!]);
  }
  /** What was entered since they were asked for stands. */
  billrefreshdoRefreshExpenditureList([head, ...others]: Group[], entered: Field[] = []) {
    for (const field of this.bill.groups?.[0]?.fields ?? []) {
      const made = head?.fields.find(({ id }) => id === field.id);
      if (!made || entered.includes(field)) continue;
      const { value, text, edit } = made;
      Object.assign(field, { value, text, edit }, edit === false && { display: 'readonly' });
    }
    this.takeLines(others);
  }
  private takeLines([group]: Group[]) {
    const [list] = group?.fields ?? [];
    if (list) this.bill.groups?.[1]?.fields.splice(0, 1, list);
  }

  // What follows from a choice

  override applyCallback(choice: Choice): Promise<void> | void {
    const { url, cmdkey = '', dbname = '' } = choice as ToolButton;
    if (!url) return undefined;
    const { model = '', action = '' } = this.qvml.body;
    return this.tellOfChoice(
      { event: dbname, url: window.getvirurl(url), command: [model, action, app.actionReflect[cmdkey]] },
      (answer) => this.takeGroup(answer),
    );
  }
  protected tellOfChoice(question: Question, take: (answer: PageDocument) => void): Promise<void> {
    return tellServer(question, (answer) => {
      if (typeof answer !== 'object') return;
      const { callback, message } = answer.body ?? {};
      if (callback?.scripttext) {
        app.sendMessage('onRefreshMessage');
        runScript(callback.scripttext);
      } else if (message?.target === 'close') {
        refreshLists();
        ui.close();
      } else take(answer);
    });
  }
  /** The fields that belong to the choice stand behind the first group. */
  protected takeGroup(answer: PageDocument) {
    const [group] = answer.body?.bill?.groups ?? [];
    this.bill.groups?.splice(1, 1, group ?? refuseAnswer(answer));
  }

  // Saving

  /** The end of a save that closes the page. */
  protected get closes(): ReplyStep {
    return closes;
  }
  protected override get saveEnds(): ReplyStep[] {
    return [
      tellsLinePages,
      this.closes,
      async ({ message }) => {
        if (message?.target !== 'self') return undefined;
        ui.success(message.text);
        // The next page covers the notice.
        await pause(1000);
        await this.getbilldata(message.url);
        return 'ends';
      },
    ];
  }
  protected override get approvalEnds(): ReplyStep[] {
    return [closes];
  }
  /** What was saved shows on a page of its own, which takes the place of this one. */
  async getbilldata(address?: string): Promise<void> {
    const url = window.getvirurl(address);
    const shows: ReplyStep = async ({ answer, document }) => {
      tellLinePages();
      const bill = document.body?.bill;
      if (!bill || this.opensAnew(bill)) await ui.CQVMLPageHandle(answer, url);
      expectClose();
      currentWindow()?.close();
    };
    await runCommand({ url, envelope: ownEnvelope(), button: {} }, [nothingCame, shows]);
  }
  protected opensAnew({ id = '' }: BillRecord): boolean {
    return id !== '' && !addForms.includes(/mobilephone.*/.exec(id)?.[0] ?? '');
  }
}

/** The entries of each line, as the layout of its table has them. Pictures and quantities stand on the line's own page. */
function linesIn({ cols = [], rows = [], layout }: RowTable): CardItem[][] {
  const cellsOf = cellReader(cols.map(({ id }) => id));
  const left = [t('头像'), t('数量')];
  return rows.map((row) =>
    (layout?.fields ?? [])
      .map((field) => layoutItem(field, cellsOf(row)))
      .filter(
        ({ caption = '', text, type }) =>
          !left.some((word) => caption.includes(word)) &&
          (type === 'link' ? caption && text : caption || text),
      ),
  );
}
