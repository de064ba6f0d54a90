/**
 * The products of a contract: their lines are ticked, counted in another unit, and get other quantities and prices. The
 * server keeps each change at once, and the lines come anew from there.
 */
import { markRaw, toRaw } from 'vue';
import type { RowTable } from '@/cards/card';
import { cellReader, textOf } from '@/cards/row-cards';
import { fixedDecimals, leadingNumber, withoutNoise } from '@/document/numbers';
import { load } from '@/list/list-data';
import { askStock, type Stock } from '@/list/product-stock';
import type { UnitItem } from '@/list/unit-choice';
import { addressValue, changePath, storedHostUrl } from '@/shell/addresses';
import { DECLINED } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import { phrase, t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { windowDocument } from '@/shell/surface';
import type { CheckRow, LaidOutRow, Own } from './check-rows';
import { CHANGED } from './detail-check-replies';
import { DetailChecks } from './detail-checks';
import ProductLineView from './ProductLine.vue';

/**
 * Values under the ids of units, as read from a JSON cell. A unit without an entry gives
 * undefined.
 */
type PerUnit = Record<string, string | number | undefined>;

/**
 * A line as the view shows it. Numbers arrive as text freed of commas and turn into numbers when
 * they are computed here, so both types have to be expected.
 */
export interface ProductLine extends CheckRow {
  /** The product. */
  ord: string;
  productName: string;
  order1: string;
  type1: string;
  productPhoto?: string;
  priceAfterTaxPre: string | number;
  num1: string | number;
  money1: string | number;
  unitName: string;
  unitId?: string;
  /** The units that it can be counted in, and its price in each. */
  units: PerUnit;
  unitPrices: PerUnit;
  canChange: boolean;
  /** How much there is in stock, in the unit of the line. */
  kcNum: string | number;
}

/**
 * '1,234.50' becomes '1234.50', which Number can read; null and undefined become empty text.
 */
const withoutCommas = (text: unknown) => String(text ?? '').replace(/,/g, '');

/**
 * Matches the whole text: '12.5' and '-3' pass, while '', '.5' and '12.' don't.
 */
const PRICE = /^-?\d+(?:\.\d+)?$/;
/** The list from which products are added to the contract counts them. */
const COUNTED = 'SysRefreshAddToContract';

/** The page doesn't say that it is busy. */
const quiet = { loadingAnim: 0 } as const;

/**
 * Held by the module and not by the instance, so all stock questions of these lists go through the
 * same one.
 */
const ask = latest();

export class ContractProducts extends DetailChecks {
  override cardView = markRaw(ProductLineView);
  protected override modes: [string, string][] = [
    ['编辑', 'update'],
    ['保存', 'save'],
  ];
  protected override countLabel = '已选';
  protected override hasRefreshButton = false;
  protected override tickOptions = quiet;
  /**
   * Gives empty text for each product until the first answer about the stock has come.
   */
  private stock: Stock = () => '';
  /**
   * Set when a field gets the focus and cleared when its entry is taken. It feeds isHeld, so a
   * handler that left it set would keep new lines away for good.
   */
  private isTyping = false;

  protected override get news() {
    return { tick: [CHANGED, COUNTED], all: [CHANGED], deletion: [CHANGED, 'onRefreshAllMessage', COUNTED] };
  }
  /** What the paths of pictures go on from. */
  get hosturl(): string {
    // Takes out the first whole `sysa` segment: '/erp/sysa/x' becomes '/erp/x', and '/erp/sysabc'
    // stays.
    return changePath(storedHostUrl(), (path) => path.replace(/\/+sysa(?=\/|$)/, ''));
  }

  override listen() {
    super.listen();
    renewOn('onRefreshMessage', () => this.pageReady(windowDocument() ?? this.qvml));
    renewOn(CHANGED, () => void load(this));
  }
  protected override refuseDeletion(notice: string) {
    ui.toast(notice);
  }

  // The lines

  /** While the user types, no lines take the place of those that are there. */
  protected override get isHeld(): boolean {
    return this.isTyping || super.isHeld;
  }
  /**
   * The stock is asked for before the lines are built, since lineOf reads it without waiting. The
   * base class lays out the lines only once the answer is stored.
   */
  override async getList() {
    // The raw table is enough for reading and spares the reactive proxies around each row.
    const { cols = [], rows = [] } = toRaw((this.source.table ?? {}) as RowTable);
    const cellsOf = cellReader(cols.map(({ id }) => id));
    const products = rows.map(cellsOf).map((cell) => [cell('ord'), cell('unit')] as const);
    await ask(askStock(products), (stock) => {
      this.stock = stock;
      void super.getList();
    });
  }
  protected override lineOf({ cell, fields, texts }: LaidOutRow): Own<ProductLine> {
    const text = (column: string) => texts[fields.findIndex((field) => field.text === `{@${column}}`)];
    const number = (column: string) => withoutCommas(text(column));
    const cellText = (column: string) => textOf(cell(column));
    const has = (column: string) => cell(column) !== undefined;
    // An empty object stands in when nothing can be read, so that counting the units below gives 0
    // and the unit can't be changed.
    const perUnit = (column: string) => parseJson<PerUnit>(cellText(column)) ?? {};
    const units = perUnit('units');
    return {
      id: cellText('id'),
      ord: cellText('ord'),
      checked: (text('checked') ?? '0') !== '0',
      productName: text('productName') ?? '',
      order1: text('order1') ?? '',
      type1: text('type1') ?? '',
      ...(has('productPhoto') && { productPhoto: cellText('productPhoto') }),
      priceAfterTaxPre: number('priceAfterTaxPre'),
      num1: number('num1'),
      money1: number('money1'),
      unitName: text('unitName') ?? '',
      unitId: has('units') ? cellText('unit') : undefined,
      units,
      unitPrices: perUnit('unitPrices'),
      canChange: Object.keys(units).length > 1,
      kcNum: this.stock(cell('ord'), cell('unit')),
    };
  }

  // What is ticked

  private sumOf(member: 'num1' | 'money1', places = 2): string {
    const ticked = (this.lines as ProductLine[]).filter(({ checked }) => checked);
    // A quantity or amount that isn't a number counts as 0 and doesn't spoil the sum.
    const sum = ticked.reduce((sum, line) => sum + (Number(line[member]) || 0), 0);
    // A setting of 0 places is treated like a missing one and gives two.
    return fixedDecimals(withoutNoise(sum), places || 2);
  }
  // The quantity has the decimals of money, and the amount those of quantities.
  override get selectNums() {
    return this.sumOf('num1', Bill.dot.money);
  }
  override get selectMoney() {
    return this.sumOf('money1', Bill.dot.number);
  }
  override get notes() {
    if (this.topbar.showEdit) return super.notes;
    return [phrase(t('数量') + t('：'), this.selectNums), ...super.notes];
  }
  checkChange(line: ProductLine) {
    return this.liClick(line);
  }

  // Changes

  private addUp(line: ProductLine) {
    // Works on the line at once, so the totals of the ticked lines follow before the server has
    // answered. The noise of a product such as 0.1 * 3 is taken off.
    line.money1 = withoutNoise((Number(line.priceAfterTaxPre) || 0) * (Number(line.num1) || 0));
  }
  /** Posts a change of a line to the server page of the lines. */
  private change(
    { id }: ProductLine,
    what: 'numChg' | 'priceChg',
    values: Record<string, unknown>,
    { more = '', isQuiet = true } = {},
  ): Promise<PageDocument | undefined> {
    // The query of the list is dropped and another one built. `more` is appended as it is, so it
    // must start with & and be encoded already.
    const [address = ''] = this.allUrl.split('?');
    const url = `${address}?__msgId=${what}&id=${addressValue(id)}${more}`;
    return this.post(url, values, isQuiet ? quiet : undefined);
  }
  private keepAndTell(line: ProductLine, what: 'quantity' | 'price', work: () => Promise<unknown>) {
    // The work waits for its turn among the changes. The message goes out only after it has
    // succeeded; a failure tells the others nothing.
    return this.keepEntry(what, () => this.inTurn(work).then(() => app.sendMessage(CHANGED)), [line]);
  }

  openUnitList(line: ProductLine, position: number) {
    if (!line.canChange) return;
    const item: UnitItem = { text: line.units as UnitItem['text'], li: position, fi: 0, pi: position };
    // The choice is written into the line itself, so `productUnitData` is the very same object and
    // still has the id by which selectUnit finds the line.
    this.productUnitData = Object.assign(line, item);
    this.showUnitList = true;
  }
  override async selectUnit(unitId: string, unitName: string) {
    this.showUnitList = false;
    // The lines may have come anew since.
    const chosen = this.productUnitData as Partial<ProductLine> | null;
    // Found by id, because a line object from before a reload is no longer the one on display. If
    // the line has gone, nothing is changed or posted.
    const line = (this.lines as ProductLine[]).find(({ id }) => id === chosen?.id);
    if (!line) return;
    // A unit without a price of its own keeps the present one. A price such as '1,200' is freed of
    // its comma before it is used.
    const price1 = withoutCommas(line.unitPrices[unitId] ?? line.priceAfterTaxPre);
    // The stock is blank for now: the old figure was in the former unit, and the new one is only
    // known after the question below.
    Object.assign(line, { unitName, unitId, kcNum: '', priceAfterTaxPre: price1 });
    this.addUp(line);
    // The price of the unit has taken its place.
    line.unsent?.delete('price');
    const change = async () => {
      const stock = await askStock([[line.ord, unitId]]);
      line.kcNum = stock(line.ord, unitId);
      // Read after the wait for the stock, so a quantity or price entered meanwhile goes along.
      const { num1: newNum, priceAfterTaxPre: price1 } = line;
      await this.change(line, 'numChg', { newNum, unitId, price1 });
    };
    await this.keepEntry('unit', () => this.inTurn(change), [line]);
  }

  pnumReduce(line: ProductLine) {
    // Never falls below 0: from 0.5 one step down gives 0, not -0.5.
    return this.setQuantity(line, Math.max(0, (Number(line.num1) || 0) - 1));
  }
  pnumIncrease(line: ProductLine) {
    return this.setQuantity(line, (Number(line.num1) || 0) + 1);
  }
  private setQuantity(line: ProductLine, quantity: number) {
    line.num1 = withoutNoise(quantity);
    this.addUp(line);
    return this.keepAndTell(line, 'quantity', async () => {
      // Read when its turn has come, not at the tap. After quick taps from 1 to 3, work that
      // starts late posts 3 straight away.
      const { num1: newNum, unitId, priceAfterTaxPre: newPrice } = line;
      // The price goes first and is waited for. Its failure is shown and ends there, whereas a
      // failure of the quantity goes on to the caller, so that no message is sent.
      await this.change(line, 'priceChg', { newPrice }, { more: '&company=0' }).catch(showFailure);
      await this.change(line, 'numChg', { newNum, unitId });
    });
  }

  onFocusPrice() {
    this.isTyping = true;
  }
  onInput(line: ProductLine) {
    this.isTyping = false;
    const price = String(line.priceAfterTaxPre);
    // What isn't a plain number becomes '0', both in the line and in the request. The price is
    // fixed here, at the moment of entry, unlike the quantity of the buttons above.
    const newPrice = (line.priceAfterTaxPre = PRICE.test(price) ? price : '0');
    this.addUp(line);
    return this.keepAndTell(line, 'price', () =>
      this.change(line, 'priceChg', { newPrice }, { isQuiet: false }),
    );
  }
  onInputFocus() {
    this.isTyping = true;
  }
  onInputChange(line: ProductLine) {
    this.isTyping = false;
    // An emptied field stays empty and is posted like that; text without a number becomes 0.
    const newNum = (line.num1 = line.num1 === '' ? '' : leadingNumber(line.num1) || 0);
    this.addUp(line);
    return this.keepAndTell(line, 'quantity', () =>
      this.change(line, 'numChg', { newNum }, { isQuiet: false }),
    );
  }
}

/** The server hasn't taken the price. The quantity is posted all the same. */
function showFailure(failure: unknown) {
  // The user has refused a question himself, so there is nothing to report.
  if (failure === DECLINED) return;
  // A failure may be plain text or a document with a message. Anything else, such as an error of
  // the network, has neither and gets the general text.
  const text = typeof failure === 'string' ? failure : (failure as Partial<PageDocument>).body?.message?.text;
  ui.ShowErrorLog(text ?? t('访问不太顺畅，请稍后再试'));
}
