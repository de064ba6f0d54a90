/** The page on which a document is shared: who may look at it, and who may download it. */
import { type BillValues, billValueMembers, layoutOf } from '@/document/bill-values';
import { lastNamed } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { optionsOf } from '@/fields/options';
import { isBusy, runCommand } from '@/frame/commands';
import { textAfter } from '@/frame/picker-answer';
import { runScript } from '@/frame/reply-steps';
import { leavePage } from '@/shell/leaving';
import { colourStatusBar, store } from '@/shell/native';
import type { BillRecord, Cell, Field, FieldOption, PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

declare global {
  interface Window {
    /** Whether all members have this right, by the place of its cell; also when there are none. */
    verifyAllCheck(members: Record<number, Cell[]>, right: Right): 0 | 1;
    /** The text in which a list of members is posted. */
    getLvwData: BillMembers['GetLvwData'];
  }
}

/** The cells of a member. A right is 1 or 0. */
const [BOTH, NAME, VIEW, DOWNLOAD] = [0, 1, 2, 3] as const;
export type Right = typeof BOTH | typeof VIEW | typeof DOWNLOAD;
export const rights = { BOTH, VIEW, DOWNLOAD };

/** The lists of members, in the order of the tabs. */
const lists = ['lvw1', 'lvw2'];

const has = (member: Cell[], right: Right) => Number(member[right]) === 1;
const hasAny = (member: Cell[]) => has(member, VIEW) || has(member, DOWNLOAD);

/** Gives or takes a right; who has two has both. */
function grant(member: Cell[], right: Right, isGranted: boolean): void {
  for (const one of right === BOTH ? [VIEW, DOWNLOAD] : [right]) member[one] = Number(isGranted);
  member[BOTH] = Number(has(member, VIEW) && has(member, DOWNLOAD));
}

const verifyAllCheck: Window['verifyAllCheck'] = (members, right) =>
  Object.values(members).every((member) => has(member, right)) ? 1 : 0;

export class DocumentRights {
  title = '';
  bill: BillRecord = {};
  current = 0;
  /** The box for all members. */
  areAllTicked = false;
  /** The sheet with the rights of those chosen: copies of their rows, by their places. */
  isEditorOpen = false;
  edited: Record<number, Cell[]> = {};

  start(): void {
    document.addEventListener('plusready', () => this.show(), { once: true });
  }

  show(): void {
    const view = currentWindow();
    window.__currwin = view;
    colourStatusBar('#ffffff');
    Object.assign(window, { verifyAllCheck, getLvwData: billValueMembers.GetLvwData });
    window.Bill = { NetVerGetBillCBParams: () => this.values } as BillMembers;
    if (view?.url?.includes('cbName=')) store('shareCbName', textAfter(view.url, 'cbName'));
    if (view?.qvml) this.pageReady(view.qvml);
  }

  pageReady({ body }: PageDocument): void {
    this.bill = body.bill ?? {};
    this.title = document.title = this.bill.ui?.title ?? '';
    // The document is shared as it was until someone changes that.
    const { value } = this.fields[0] ?? {};
    this.current = Math.max(
      0,
      this.tabs.findIndex(({ v }) => String(v) === String(value)),
    );
    this.areAllTicked = this.list.every(hasAny);
  }

  private get fields(): Field[] {
    return this.bill.groups?.[0]?.fields ?? [];
  }
  get tabs(): FieldOption[] {
    return this.fields[0] ? optionsOf(this.fields[0]) : [];
  }
  private listView(name?: string) {
    return lastNamed(this.fields, name)?.listview;
  }
  /** The members under the open tab. */
  get list(): Cell[][] {
    return this.listView(lists[this.current])?.rows ?? [];
  }
  /** Those who have a right. */
  get chosen(): number[] {
    return this.list.flatMap((member, place) => (hasAny(member) ? [place] : []));
  }
  isChosen(place: number): boolean {
    return hasAny(this.list[place]!);
  }
  nameOf(member: Cell[]): string {
    return String(member[NAME] ?? '');
  }

  tabChange(_option: unknown, place: number): void {
    this.current = place;
    this.updateBox();
  }

  private updateBox(): void {
    this.areAllTicked = this.list.every((member) => has(member, BOTH));
  }

  changeListCheck(member: Cell[]): void {
    grant(member, BOTH, !hasAny(member));
    this.updateBox();
  }

  changeAllListCheck(): void {
    this.areAllTicked = !this.areAllTicked;
    for (const member of this.list) grant(member, BOTH, this.areAllTicked);
  }

  // The rights of those chosen

  openSelectEditor(): void {
    this.edited = {};
    for (const place of this.chosen) this.edited[place] = [...this.list[place]!];
    this.isEditorOpen = true;
  }

  has(member: Cell[], right: Right): boolean {
    return has(member, right);
  }

  haveAll(right: Right): boolean {
    return window.verifyAllCheck(this.edited, right) === 1;
  }

  changeSelectList(member: Cell[], _place: unknown, right: Right): void {
    grant(member, right, !has(member, right));
  }

  private changeAll(right: Right): void {
    const isGranted = !this.haveAll(right);
    for (const member of Object.values(this.edited)) grant(member, right, isGranted);
  }
  changeEditAllChecked(): void {
    this.changeAll(BOTH);
  }
  changeEditAllView(): void {
    this.changeAll(VIEW);
  }
  changeEditAllDownload(): void {
    this.changeAll(DOWNLOAD);
  }

  saveSelectList(): void {
    for (const place of Object.keys(this.edited).map(Number)) this.list[place] = this.edited[place]!;
    this.isEditorOpen = false;
    this.updateBox();
  }

  // Saving

  /** The command that saves. */
  get tool(): ToolButton | undefined {
    return this.bill.cmdbuttons?.[0];
  }

  private get values(): BillValues {
    const { groups = [], ui } = windowDocument()?.body.bill ?? {};
    const fields = groups.flatMap(({ fields }) => fields ?? []);
    return new Map<string, unknown>(fields.map(({ dbname = '', value }) => [dbname, value]))
      .set(
        '__uilayout',
        JSON.stringify(groups.map((group) => layoutOf(group, ({ visible }) => isSet(visible)))),
      )
      .set('__billuiinfo', JSON.stringify(ui));
  }

  async btnClick({ url }: ToolButton): Promise<void> {
    if (isBusy()) return;
    const values = Bill.NetVerGetBillCBParams().set('filevalidate', this.tabs[this.current]?.v);
    for (const name of lists) {
      const list = this.listView(name);
      values.set(name, list && window.getLvwData(list));
    }
    const envelope = window.getParams(values, 'bill', 'init', 'SysBillSave');
    await runCommand({ url: window.getvirurl(url), envelope, button: {} }, [
      ({ script }) => runScript(script),
    ]);
  }

  back(): void {
    void leavePage();
  }
}
