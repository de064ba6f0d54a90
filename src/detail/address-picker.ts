/** The page on which a receiving address is chosen, and on which addresses are edited and deleted. */
import { markRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { completeSoon } from '@/document/form-changes';
import { rowToDelete, rowToEdit } from '@/document/row-requests';
import type { Address } from '@/fields/address-control';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { answerOpener, textAfter } from '@/frame/picker-answer';
import { nothingCame, runsScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { openMore } from '@/frame/server-links';
import { type Tool, toolLabel } from '@/frame/tools';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { BillRecord, Cell, Field, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { isClosing } from '@/shell/refresh';
import { currentWindow } from '@/shell/surface';
import { editsBill, runAgreed } from './bill-commands';
import { refresh } from './page-start';

export interface AddressCard extends Address {
  id: unknown;
  action: string;
  /** It is what the form holds so far. */
  ischoose: boolean;
  rows: Cell[];
}

const pageAddress = () => currentWindow()?.url ?? '';

/** The message with which the form takes an address. */
const answerWith = (card: AddressCard) =>
  [textAfter(pageAddress(), 'cbName'), { ...card, cbModel: 'address' }] as const;

function cardsOf({ headers, rows }: ListView): AddressCard[] {
  const chosen = Number.parseInt(textAfter(pageAddress(), 'chooseId'), 10);
  const places = new Map(headers.map(({ dbname }, place) => [dbname, place]));
  return rows.map((row, index) => {
    const valueOf = (name: string) => cellContent(row[places.get(name) ?? -1]).value;
    const textOf = (name: string) => String(valueOf(name) ?? '');
    const id = places.has('id') ? valueOf('id') : index + 1;
    return {
      id,
      action: textOf('aicon'),
      isTelDefault: valueOf('IsTelDefault') ?? false,
      ischoose: Number(id) === chosen,
      receiver: textOf('Receiver'),
      mobile: textOf('mobile'),
      phone: textOf('phone'),
      zip: textOf('zip'),
      address: textOf('address'),
      rows: row,
    };
  });
}

/** A choice of approvers is a page of its own here. */
const opensLayers: ReplyStep = ({ layers }) => (layers.length ? 'last' : undefined);
const leavesPanel: ReplyStep = ({ document }) => (document.body?.model === 'panel' ? 'ends' : undefined);

/** It is asked in Chinese, whatever the user's language is. */
const toolQuestion = {
  cancelButton: true,
  cancelButtontxt: '取消',
  sureButtontxt: '确定',
  title: '确定要删除当前内容吗？',
};

export class AddressPicker {
  $refs = markRaw<{ dialog?: Dialog }>({});
  pageType = '';
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topbar = { topbarTitle: '', tools: [] as Tool[] };
  /** The field with the addresses, and its list. */
  lvwData: Field = {};
  listview?: ListView = undefined;
  detailList: AddressCard[] = [];
  /** The card whose buttons are uncovered. */
  openCard?: AddressCard = undefined;
  delateDetailsItem = 0;
  /** The row that is meant: the list may come anew until the user agrees. */
  private row?: Cell[] = undefined;
  /** The tool that waits for the user's consent. */
  curData?: Tool = undefined;
  /** What the user is asked about. */
  private pending: 'sure' | 'sureDelete' = 'sure';

  pageReady(document: PageDocument) {
    const { bill = {} } = document.body;
    this.qvml = document;
    this.bill = bill;
    this.pageType = document.header.version === 'net' ? 'listview' : 'source';
    const topbarTitle = bill.caption || bill.ui?.title || '';
    const tools: Tool[] = bill.tools ?? bill.cmdbuttons ?? [];
    for (const tool of tools) if (toolLabel(tool) === t('添加')) tool.ico = 'add';
    this.topbar = { topbarTitle, tools };
    window.document.title = topbarTitle;
    this.lvwData = bill.groups?.[0]?.fields[0] ?? {};
    const before = this.chosen;
    this.detailList = this.dealAddressList(this.lvwData);
    const { chosen } = this;
    // The form goes on showing the address that it holds: it learns that this was edited, unless it gets another one.
    const isEdited = before && chosen && JSON.stringify(before.rows) !== JSON.stringify(chosen.rows);
    if (isEdited && !isClosing()) app.sendMessage(...answerWith(chosen));
    this.hideDetailInfoBox();
  }
  dealAddressList({ listview }: Field): AddressCard[] {
    this.listview = this.pageType === 'listview' ? listview : undefined;
    return this.listview?.rows ? cardsOf(this.listview) : [];
  }
  private get chosen(): AddressCard | undefined {
    return this.detailList.find(({ ischoose }) => ischoose);
  }
  /** The form learns from here what was edited: who goes back at once waits for that. */
  billdoReresh() {
    return holdPage(completeSoon('addresses', () => refresh(this)));
  }
  toMorePage(button: ToolButton) {
    return openMore(button);
  }
  hideDetailInfoBox() {
    this.openCard = undefined;
  }

  liClick(card: AddressCard) {
    answerOpener(...answerWith(card));
  }

  async toEdit(index: number) {
    if (!this.listview || isBusy()) return;
    await this.post(pageAddress(), rowToEdit(this.listview, index), () => this.hideDetailInfoBox());
  }
  deletePd(index: number) {
    this.delateDetailsItem = index;
    this.row = this.listview?.rows[index];
    this.ask('sureDelete', questionDialog(t('您确定要删除此行数据吗？')));
  }
  /** The list follows when the server's script has the page refresh. */
  async sureDelete() {
    if (!this.row || isBusy()) return;
    await this.post(window.getvirurl(pageAddress()), rowToDelete(this.lvwData, this.row), ({ script }) => {
      if (script) this.hideDetailInfoBox();
    });
  }
  getDeleteParams(index: number) {
    return rowToDelete(this.lvwData, this.listview?.rows[index]);
  }
  private post(url: string, values: Parameters<Window['getParams']>[0], step: ReplyStep) {
    const envelope = window.getParams(values, 'bill', 'init');
    return runCommand({ url, envelope, button: {} }, [nothingCame, step, runsScript]);
  }

  topBarClick(tool?: Tool) {
    if (!tool) return;
    this.curData = tool;
    if (!editsBill(tool)) this.ask('sure', toolQuestion);
  }
  sure() {
    return runAgreed(this.curData, opensLayers, leavesPanel);
  }

  private ask(pending: 'sure' | 'sureDelete', question: Parameters<Dialog['creatDialog']>[0]) {
    this.pending = pending;
    this.$refs.dialog?.creatDialog(question);
  }
  agree() {
    return this[this.pending]();
  }
}
