/**
 * The form on which a count is planned, of a whole warehouse or of a part. Which products belong to that is found by a
 * filter or listed by hand; both stand in one group, under tabs.
 */
import { toRaw } from 'vue';
import type { DetailList } from '@/document/detail-list';
import { fieldsOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { isEmpty } from '@/document/values';
import { createBuilder } from '@/editor/detail-cards';
import { runBottomButton } from '@/editor/saving';
import type { BottomButton } from '@/frame/bottom-bar';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame } from '@/frame/reply-steps';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, Field, Group, PageDocument } from '@/shell/page-document';
import type { AddedLine } from './added-lines';
import { PlanCards } from './plan-cards';
import { planRules } from './plan-saving';
import { lineCards, LINES, StocktakingPage } from './stocktaking-page';

const cardStyles = { [LINES]: lineCards };

/** Tells products apart by some of their cells, as these stand. */
const keyOf = (names: string[], columns: (string | undefined)[], cells: readonly unknown[]) =>
  JSON.stringify(names.filter((name) => columns.includes(name)).map((name) => cells[columns.indexOf(name)]));

export class StockPlan extends StocktakingPage {
  override cardStyles = cardStyles;
  override CardBuilder = PlanCards;
  protected override readonly buttonCount = 1;

  isShowTab = false;
  isDetail = 0;
  detailGroup?: Group = undefined;
  screenGroup?: Group = undefined;
  /** Nothing goes in or out during the count. */
  isLockSortck = false;
  /** The user is still to be asked about that. */
  isLockSortckShowTips = true;

  /** An older plan is changed. */
  private get isChange(): boolean {
    return titleHolds(this.topbar.topbarTitle, '修改');
  }
  /** What the server is told of the tabs. */
  get choice(): string | undefined {
    if (this.isChange) return '1';
    return this.isShowTab ? String(this.isDetail) : undefined;
  }
  get tablineArr() {
    return [{ caption: t('自动筛选') }, { caption: t('手动选择') }];
  }
  isDetails({ title }: Group): boolean {
    return titleHolds(title, '盘点明细');
  }

  override created() {
    super.created();
    app.addMessageEvent<AddedLine>('pandianPlanlistViewAddRows', (line) => this.addProduct(line));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const groups = this.bill.groups ?? [];
    const details = groups.filter((group) => this.isDetails(group)).pop();
    this.detailGroup = details && { ...details };
    this.getShowStyle();
    window.dealListview?.(this, groups);
    if (!this.isChange) this.isShowTab = this.details.rows.length > 0;
    if (this.isShowTab) this.showLines();
  }
  /** What the form says of the plan. */
  getShowStyle() {
    if (this.isChange) return;
    for (const { dbname, value } of this.bill.groups?.[0]?.fields ?? []) {
      if (dbname === 'IsLockSortck') this.isLockSortck = String(value) === '1';
      if (dbname === 'PdForm') this.isShowTab = String(value) === '1';
    }
  }

  // The tabs

  tablineCur({ index }: { index: number }) {
    if (index === this.isDetail) return;
    const groups = this.bill.groups ?? [];
    const details = groups.filter((group) => this.isDetails(group));
    if (index) {
      // What was entered into the filter stays there. A form may begin with the list.
      const [group] = details;
      if (group && toRaw(group.fields) !== toRaw(this.detailGroup?.fields)) this.screenGroup = { ...group };
      return this.showLines();
    }
    const filter = this.screenGroup ?? groups.find(({ title }) => titleHolds(title, '明细过滤'));
    for (const group of details) group.fields = filter?.fields ?? group.fields;
    this.isDetail = 0;
  }
  /** The list may have come anew since it was shown last. */
  private showLines() {
    for (const group of this.bill.groups ?? []) {
      if (this.isDetails(group)) group.fields = this.detailGroup?.fields ?? group.fields;
    }
    this.isDetail = 1;
  }

  /** While the filter is shown, the lines are out of reach. */
  override shownCards(list: DetailList) {
    return this.isShowTab && !this.isDetail ? [] : super.shownCards(list);
  }

  // Products

  /** What a field holds, or starts with. */
  private valueOf(name: string): Field['value'] {
    const fields = fieldsOf(this.bill.groups).filter(({ dbname }) => dbname === name);
    const { value, defvalue } = fields.pop() ?? {};
    return isEmpty(value) ? defvalue : value;
  }
  override async sdAdd() {
    const [warehouse, method, form] = ['PdwarehouseId', 'Pdmethod', 'PdForm'].map((name) =>
      addressValue(this.valueOf(name)),
    );
    if (!warehouse) return ui.toast(t('请选择仓库'));
    if (isBusy()) return undefined;
    const query = `DefaultPdwarehouseId=${warehouse}&Pdmethod=${method}&PdForm=${form}&IsAdd=true`;
    const url = `${applicationRoot()}SYSN/view/store/kupd/InventoryProductChoose.ashx?${query}`;
    const envelope = window.getParams(Bill.NetVerGetBillListCBParams());
    return runCommand({ url, envelope, button: {} }, [
      nothingCame,
      async ({ answer }) => void (await ui.CQVMLPageHandle(answer, url, { ...toRaw(this.bill) })),
    ]);
  }
  /** The list of products can be searched by a code. */
  override scanAdd() {
    return this.sdAdd();
  }
  /** Takes a product in that isn't there yet, and tells the list from which it was chosen. */
  addProduct([, , set, keyColumns]: AddedLine) {
    this.showLines();
    const { details } = this;
    const { list } = details;
    if (!list || !set?.rows[0]) return;
    const names = keyColumns.split(',');
    const given = set.headers.map(({ name }) => name);
    const columns = list.headers.map(({ dbname }) => dbname);
    const key = keyOf(names, given, set.rows[0]);
    // Without a column that tells them apart, any two products would be the same.
    const isTold = names.some((name) => columns.includes(name));
    const isKnown = isTold && details.rows.some((row) => row && keyOf(names, columns, toRaw(row)) === key);
    app.sendMessage('pdplanIsAdd', isKnown);
    if (isKnown) return;
    const count = details.rows.length;
    details.append(
      set.rows.map((cells) => columns.map((name = '') => (cells[given.indexOf(name)] ?? '') as Cell)),
    );
    const made = createBuilder(this, list).build(toRaw(details.rows).slice(count), count);
    details.show([...toRaw(details.cards), ...made]);
    this.isShowTab = !this.isChange;
  }

  // Saving

  runButton(button: BottomButton) {
    return runBottomButton(this, button, planRules);
  }
  /** Whoever has refused something is asked about the lock again. */
  override cancelDelete() {
    super.cancelDelete();
    this.isLockSortckShowTips = true;
  }
}
