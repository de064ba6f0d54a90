/**
 * The material that is loaded for a step of production. It comes in classes, each under a tab of its own; the form holds the
 * lines of one class, and the server keeps those of the others.
 */
import { markRaw, toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { DetailLine } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf, heldBy } from '@/document/form-fields';
import { askServer, CELL_UPDATE, fieldEvent, tellServer } from '@/document/questions';
import { rowKey, setRowKey } from '@/document/row-key';
import { isEmpty } from '@/document/values';
import DetailList from '@/editor/DetailList.vue';
import { addConsent, type Choice, endQuestion, takeChoice } from '@/editor/field-answers';
import type { FieldRule } from '@/editor/form-place';
import { deleteInTurn } from '@/editor/row-deleting';
import { findSameLines } from '@/editor/same-lines';
import { runTool } from '@/editor/save-buttons';
import { CameraForm } from '@/editor/scan-window';
import { postForDocument, scanTask } from '@/editor/scan-posts';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { withParameter } from '@/shell/addresses';
import { questionsAreAnswered } from '@/shell/dialogs';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Cell, Field, Group, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { LoadingCards } from './loading-cards';
import { listenForMaterials, type MaterialNotice } from './material-notices';

/** What the form has the server do, by a field of its own. */
export type LoadingAction = 'RefreshMaterialUseList' | 'TempSave' | 'MaterialDelete';

declare global {
  interface FormHooks {
    /** Has the server do something with the lines. Ends when its answer has been taken. */
    callActionHandleField?(action: LoadingAction): Promise<void> | void;
    /** Writes the chosen class into the form. */
    clickSortUpdateFieldValue?(materialClass: Field['value']): void;
    /** Loads what was chosen from a list: its rows, as JSON text. */
    productListViewRowAdd?(rows: string): void;
  }
}

export interface MaterialClass {
  MaterialUseClassValues: string | number;
  MaterialUseClassText: string;
  /** 1 when its material has been loaded. */
  IsMaterialUse: number;
}

const SAVE = 'bill.dosave';

/** For documents that have no button of their own. */
const saveTool = () =>
  ({
    commtypesign: 'savebutton',
    uitype: 'button',
    bgcolortype: 'def',
    ico: 'save',
    visible: true,
    cmdkey: SAVE,
    url: '',
    shortcutkey: 'ctrl_s',
    opentypeenum: 'win',
    bottomvisible: true,
    title: t('保存'),
    dbname: SAVE,
    childbtns: [],
  }) as ToolButton;

/** Lists may come with gaps. */
const presentRows = ({ rows }: ListView) => (toRaw(rows) ?? []).filter(Boolean).map(toRaw);

const fieldRules: FieldRule[] = markRaw([
  { applies: ({ field }) => Boolean(field.listview), view: DetailList },
]);

export class MaterialLoading extends CameraForm {
  override fieldRules = fieldRules;
  override CardBuilder = LoadingCards;
  override scriptTakesCells = false;
  override showsOnlyChanged = true;
  /** The heading of the page stands for the titles of its groups. */
  override isShowPayShareTitle = false;

  /** The classes, and the chosen one. */
  sortList: MaterialClass[] = [];
  sortObj: MaterialClass = { MaterialUseClassValues: '', MaterialUseClassText: '', IsMaterialUse: 0 };
  /** The class that was tapped last, until its lines are there. */
  wanted: MaterialClass['MaterialUseClassValues'] | undefined = undefined;
  /** The line that the server is to delete. */
  cacheItemOfDelete = { key: 'EditingDelCacheID', id: '' };
  /** The key of its row. */
  private leaving = '';
  /** What follows when the user has agreed to what the server has asked. */
  private agreed: Promise<void> | void = undefined;
  /** The class whose lines the form holds, and the lines of the others as the form had them last. */
  private shown: MaterialClass['MaterialUseClassValues'] | undefined = undefined;
  private readonly away = new Map<MaterialClass['MaterialUseClassValues'], ListView>();
  /** Goes with a save: the user loads the material in spite of what speaks against it. */
  dialogSureParam: NonNullable<PageRoot['dialogSureParam']> = {};
  /** Material that couldn't be loaded. */
  notice: MaterialNotice | undefined = undefined;

  override created() {
    super.created();
    listenForMaterials((notice) => (this.notice = notice));
    app.addMessageEvent<string>('sd-select-product', (rows) => window.productListViewRowAdd?.(rows));
  }
  override pageReady(document: PageDocument) {
    const { bill } = document.body;
    if (bill?.cmdbuttons?.length === 0) bill.cmdbuttons = [saveTool()];
    this.isHideEdit = true;
    super.pageReady(document);
    void scanTask(() => this.getSortList()).catch(console.warn);
  }

  // What stands where in the document

  get heading(): Field['value'] {
    return heldBy(this.bill.groups?.[0]?.fields[0]);
  }
  get adding(): Field | undefined {
    return this.bill.groups?.[0]?.fields[1];
  }
  get lines(): Group | undefined {
    return this.bill.groups?.[2];
  }

  // Classes

  /** Asks for the classes, then for the material of one: of the first, unless another is chosen. */
  async getSortList(chosen?: MaterialClass): Promise<void> {
    const { url } = this.qvml;
    if (!url) return;
    const command = 'GetMaterialUseClassify';
    const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'bill', 'init', command);
    const { body } = await postForDocument(withParameter(url, `__msgid=${command}`), envelope);
    const list = parseJson<MaterialClass[]>(String(body?.message?.data ?? ''));
    if (Array.isArray(list)) this.sortList = list;
    const { sortObj: before } = this;
    this.sortObj = chosen ?? list?.[0] ?? before;
    const { MaterialUseClassValues: value } = this.sortObj;
    if (isEmpty(value)) return;
    window.clickSortUpdateFieldValue?.(value);
    if (await this.hasDone('RefreshMaterialUseList')) {
      this.shown = value;
    } else if (!isEmpty(before.MaterialUseClassValues)) {
      // The lines are still those of the class before, and are kept as such.
      this.sortObj = before;
      window.clickSortUpdateFieldValue?.(before.MaterialUseClassValues);
    }
  }
  /** The server keeps what was entered before other material takes its place. Without that, the page stays as it is. */
  async clickSort(chosen: MaterialClass): Promise<void> {
    const { MaterialUseClassValues: value } = chosen;
    this.wanted = value;
    const change = async () => {
      if (this.wanted !== value) return;
      if (!this.detailList.length || (await this.keepEntries())) await this.getSortList(chosen);
    };
    // The user has been told of a failure by then.
    await scanTask(change).catch(console.warn);
    if (this.wanted === value) this.wanted = undefined;
  }
  /** Material of another class is loaded, and saved with what is shown. */
  get hasOtherRows(): boolean {
    const shown = this.sortObj.MaterialUseClassValues;
    return this.sortList.some(
      ({ MaterialUseClassValues: value, IsMaterialUse }) => value !== shown && Number(IsMaterialUse) === 1,
    );
  }
  /** Whether the server has what was entered. */
  private async keepEntries(): Promise<boolean> {
    return (await this.hasDone('TempSave')) && !this.isAsked;
  }
  /** Whether the server has taken an action, or asks about it. */
  private async hasDone(action: LoadingAction): Promise<boolean> {
    await window.callActionHandleField?.(action);
    const field = fieldNamed(fieldsOf(this.bill.groups), 'ActionHandle');
    const event = field && eventName(field);
    return !event || !isIncomplete(event);
  }
  /** The server has asked the user about an action. */
  private get isAsked(): boolean {
    return Boolean(window.originData && window.sysbreakscriptitem_);
  }

  /** Opens the list from which material is chosen. */
  addLoader({ url }: Field): Promise<void> | void {
    if (!url || isBusy()) return undefined;
    const address = window.getvirurl(window.getButtonUrl?.(url) ?? url);
    const envelope = window.getParams(Bill.NetVerGetBillCBParams());
    return runCommand({ url: address, envelope, button: {} }, [
      nothingCame,
      () => void scanTask(() => this.keepEntries()).catch(console.warn),
      opensPage,
    ]);
  }

  // Lines

  /**
   * The lines of a class come anew with each scan, and when its tab is tapped. Each stays the one that it was, for whoever
   * has just tapped on it.
   */
  override takeNewGroups(groups: Group[]): boolean {
    const made = this.linesIn(groups, this.details, 'shown')?.listview;
    const { list } = this.details;
    if (!made || !list) return false;
    const { MaterialUseClassValues: value } = this.sortObj;
    this.away.set(this.shown ?? value, { ...toRaw(list), rows: presentRows(list) });
    const before = this.away.get(value);
    const rows = presentRows(made);
    const same = before && findSameLines(before, { ...made, rows }, ['BatchNumber', 'ProductName']);
    same?.forEach((old, row) => setRowKey(row, rowKey(old)));
    this.details.replaceAll(rows);
    this.away.delete(value);
    this.shown = value;
    return false;
  }
  /** The line of a row, also while another class is shown. */
  private lineOf(row: string): DetailLine | undefined {
    const isMeant = (cells: Cell[]) => rowKey(cells) === row;
    const list = [...this.away.values()].find(({ rows }) => rows.some(isMeant));
    return list ? new DetailLine(list.headers, list.rows.find(isMeant)!) : this.details.line(row);
  }

  // What the server does with the lines

  override listCallback(choice: Choice, action?: unknown) {
    if (action === 'MaterialDelete') return this.deleteLine(choice as Field);
    const { dbname, value } = choice as Field;
    // The user has agreed to an action that the server has asked about.
    if (dbname === 'ActionHandle' && !action) return window.callActionHandleField?.(value as LoadingAction);
    return takeChoice(this, choice, action);
  }
  /** An answer names the groups that it changes. The others stay. */
  override checkIsUpdateGruops() {}
  override applyCallback(choice: Choice) {
    const event = eventName(choice);
    if (!event) return undefined;
    return tellServer(fieldEvent(event), (answer) => {
      if (typeof answer === 'string') return window.listCallbackConfirm?.(choice, answer);
      const { callback = {} } = answer.body ?? {};
      const { scripttext: script = '', newbill } = callback;
      if (script.includes(CELL_UPDATE)) runScript(script);
      if (!newbill?.groups) return;
      window.dealListview?.(this, newbill.groups, callback);
      window.dealPageData(callback);
    });
  }
  private deleteLine(action: Field): Promise<void> | void {
    const event = eventName(action);
    if (!event) return undefined;
    const question = fieldEvent(event);
    const { key, id } = this.cacheItemOfDelete;
    const complete: typeof question.complete = (posted) => {
      question.complete?.(posted);
      addConsent(posted);
      posted.set(key, id);
    };
    // The event is that of all actions, but no deletion replaces another.
    return askServer({ ...question, event: `${event} ${id}`, complete, asksAgain: 'never' }, (answer) => {
      if (typeof answer === 'string') return window.listCallbackConfirm?.(action, answer);
      endQuestion(answer);
      const { scripttext: script = '' } = answer.body.callback ?? {};
      if (script.includes('ui.toast')) runScript(script);
      else this.deleteLoaderDetails();
    }).catch((failure: unknown) => {
      console.warn(failure);
      // Nobody has heard what the server did: the lines tell.
      if (failure instanceof Error) return window.callActionHandleField?.('RefreshMaterialUseList');
    });
  }
  override sureDelete(): Promise<void> | void {
    // The same dialog asks the questions of the server.
    if (this.isAsked) return (this.agreed = super.sureDelete());
    const row = this.delateDetailsItem.card?.rowKey ?? '';
    return deleteInTurn(row, () => this.deleteLoaded(row));
  }
  /** Gives whether the line has left by then. */
  private async deleteLoaded(row: string): Promise<boolean> {
    const line = this.lineOf(row);
    if (!line) return true;
    this.leaving = row;
    this.cacheItemOfDelete.id = String(plainCell(line.get('ID')) ?? '');
    await window.callActionHandleField?.('MaterialDelete');
    if (this.isAsked) {
      // What the user agrees to is this deletion, and no later one.
      await questionsAreAnswered();
      await this.agreed;
    }
    return !this.lineOf(row);
  }
  deleteLoaderDetails() {
    this.details.remove([this.leaving]);
    for (const list of this.away.values()) {
      list.rows = list.rows.filter((row) => rowKey(row) !== this.leaving);
    }
    this.hideDetailInfoBox();
  }

  /** Whether the material is loaded in spite of what speaks against it. That is answered for a single save. */
  dialogLoaderFail2Fun(answer: number | string) {
    if (Number(answer) !== 1) return;
    this.dialogSureParam = { key: 'SavePoint', id: 1 };
    this.cfmBtnEvent();
    this.dialogSureParam = {};
  }
  override cfmBtnEvent() {
    runTool(SAVE);
  }
}
