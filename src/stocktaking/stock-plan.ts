/**
 * The form on which a count is planned, of a whole warehouse or of a part. Which products belong to that is found by a
 * filter or listed by hand; both stand in one group, under tabs.
 */
import { toRaw } from 'vue';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf, heldBy, lastNamed } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { isEmpty } from '@/document/values';
import { addCards, createBuilder } from '@/editor/detail-cards';
import { runBottomButton } from '@/editor/saving';
import type { BottomButton } from '@/frame/bottom-bar';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame } from '@/frame/reply-steps';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { CallbackRecord, Cell, Field, Group, PageDocument } from '@/shell/page-document';
import type { AddedLine } from './added-lines';
import { PlanCards } from './plan-cards';
import { clearLines, showChosenWay, takeLinesAnew } from './plan-groups';
import { planRules } from './plan-saving';
import { lineCards, LINES, StocktakingPage } from './stocktaking-page';

const cardStyles = { [LINES]: lineCards };
const METHOD_CHANGE = 'PdMethodChangeEvent';

const isList = ({ uitype }: Field) => uitype === 'listview';
const holdsLines = ({ fields }: Group) => fields.some(isList);

/** Only products without goods have their warehouse chosen on the card. */
function lacksWarehouse({ details }: DetailCard): boolean {
  const warehouse = fieldNamed(details, 'ku');
  return Boolean(warehouse) && isEmpty(warehouse!.value);
}

/** Tells products apart by some of their cells, as these stand. */
const keyOf = (names: string[], columns: (string | undefined)[], cells: readonly unknown[]) =>
  JSON.stringify(names.filter((name) => columns.includes(name)).map((name) => cells[columns.indexOf(name)]));

export class StockPlan extends StocktakingPage {
  override cardStyles = cardStyles;
  override CardBuilder = PlanCards;
  protected override readonly buttonCount = 1;

  readonly isCountPlan = true;

  isShowTab = false;
  /** Which tab is open: 0 for the filter, 1 for the lines. */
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
    // Servers leave gaps between rows; each card stands at the place of its own.
    const { list } = this.details;
    if (list?.rows) list.rows = list.rows.filter(Boolean);
    if (!this.isChange) this.isShowTab = this.details.rows.length > 0;
    if (this.isShowTab) this.showLines();
    window.dealPandianList?.();
  }
  /** What the form says of the plan. */
  getShowStyle() {
    if (this.isChange) return;
    for (const { dbname, value } of this.bill.groups?.[0]?.fields ?? []) {
      if (dbname === 'IsLockSortck') this.isLockSortck = String(value) === '1';
      if (dbname === 'PdForm') this.isShowTab = String(value) === '1';
    }
  }

  takeEvent(event: string): boolean {
    if (event !== METHOD_CHANGE && event !== 'PdPdFormChangeEvent') return true;
    clearLines(this);
    if (event === METHOD_CHANGE) return true;
    showChosenWay(this);
    return false;
  }
  takesItself(event: string, callback: CallbackRecord): boolean {
    if (event !== METHOD_CHANGE) return false;
    takeLinesAnew(this, callback);
    return true;
  }

  // The tabs

  private get detailGroups(): Group[] {
    return (this.bill.groups ?? []).filter((group) => this.isDetails(group));
  }
  /** The filter stands in the place of the lines. */
  private get showsFilter(): boolean {
    const groups = this.detailGroups;
    return groups.length > 0 && !groups.some(holdsLines);
  }
  tablineCur({ index }: { index: number }) {
    if (index) return this.showLines();
    this.isDetail = 0;
    if (this.showsFilter) return;
    this.details.writeCards();
    const filter = this.screenGroup ?? this.bill.groups?.find(({ title }) => titleHolds(title, '明细过滤'));
    for (const group of this.detailGroups) {
      this.detailGroup = { ...group };
      group.fields = filter?.fields ?? [];
    }
  }
  private showLines() {
    this.isDetail = 1;
    if (!this.showsFilter) return;
    const lines = toRaw(this.details.field);
    const fields = (this.detailGroup?.fields ?? []).map((field) => (isList(field) ? lines : field));
    for (const group of this.detailGroups) {
      // What was entered into the filter stays there.
      this.screenGroup = { ...group };
      group.fields = fields;
    }
  }
  /** Another method has a list of its own. */
  takeNewLines() {
    const { fields = [] } = this.detailGroup ?? {};
    const lines = fields.find(isList);
    if (!lines?.listview) return;
    this.renewList(lines.listview);
    for (const group of this.detailGroups) if (holdsLines(group)) group.fields = fields;
    this.details.field = lines;
  }

  /** While the filter is shown, the lines are out of reach. */
  override shownCards(list: DetailList) {
    return this.showsFilter ? [] : super.shownCards(list);
  }
  /** The server isn't told of them then either, and what it says of them doesn't count. */
  override linesIn(groups: Group[], list: DetailList, rule: 'shown' | 'synced') {
    return this.showsFilter ? list.field : super.linesIn(groups, list, rule);
  }

  // Products

  /** What a field holds, or starts with. */
  private valueOf(name: string): Field['value'] {
    return heldBy(lastNamed(fieldsOf(this.bill.groups), name));
  }
  /** The list of products for the plan as it is now; none without a warehouse. */
  private get choiceUrl(): string | undefined {
    const [warehouse, method, form] = ['PdwarehouseId', 'Pdmethod', 'PdForm'].map((name) =>
      addressValue(this.valueOf(name)),
    );
    const query = `DefaultPdwarehouseId=${warehouse}&Pdmethod=${method}&PdForm=${form}&IsAdd=true`;
    return warehouse && `${applicationRoot()}SYSN/view/store/kupd/InventoryProductChoose.ashx?${query}`;
  }
  override async sdAdd() {
    const url = this.choiceUrl;
    if (!url) return ui.toast(t('请选择仓库'));
    if (isBusy()) return undefined;
    const envelope = window.getParams(Bill.NetVerGetBillListCBParams());
    return runCommand({ url, envelope, button: {} }, [
      nothingCame,
      async ({ answer }) => {
        // The user may have changed the plan meanwhile.
        if (this.choiceUrl === url) await ui.CQVMLPageHandle(answer, url, { ...toRaw(this.bill) });
      },
    ]);
  }
  /** The list of products can be searched by a code. */
  override scanAdd() {
    return this.sdAdd();
  }
  /** Takes a product in that isn't there yet, and tells the list from which it was chosen. */
  addProduct([, , set, keyColumns]: AddedLine) {
    const { details } = this;
    const { list } = details;
    if (!list || !set?.rows[0]) return;
    this.showLines();
    details.writeCards();
    const names = keyColumns?.split(',') ?? [];
    const given = set.headers.map(({ name }) => name);
    const columns = list.headers.map(({ dbname }) => dbname);
    const key = keyOf(names, given, set.rows[0]);
    // Without a column that tells them apart, any two products would be the same.
    const isTold = names.some((name) => columns.includes(name));
    const isKnown = isTold && details.rows.some((row) => row && keyOf(names, columns, toRaw(row)) === key);
    app.sendMessage('pdplanIsAdd', isKnown);
    if (isKnown) return;
    const rows = set.rows.map((cells) =>
      columns.map((name = '') => (cells[given.indexOf(name)] ?? '') as Cell),
    );
    const builder = createBuilder(this, list) as PlanCards;
    builder.isNew = true;
    addCards(this, details, rows, builder);
    this.isShowTab = !this.isChange;
  }

  // Saving

  saveProblem(): string | undefined {
    const homeless = this.isDetail ? this.detailList.find(lacksWarehouse) : undefined;
    return homeless && `${String(homeless.infos.pName.value ?? '')}${t('产品仓库信息不允许为空!')}`;
  }
  runButton(button: BottomButton) {
    return runBottomButton(this, button, planRules);
  }
  /** Whoever has refused something is asked about the lock again. */
  override cancelDelete() {
    super.cancelDelete();
    this.isLockSortckShowTips = true;
  }
}
