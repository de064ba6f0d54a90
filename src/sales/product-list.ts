/**
 * The list of products, which serves three pages: the management of products, the choice of products for a document,
 * and the choice of tools for a production report. The address under which it was opened tells them apart.
 */
import { type CardItem, cardCell, type ListCard } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { button, captioned, hidden, line, picture, title } from '@/cards/card-steps';
import type { ListAnswer } from '@/cards/list-script';
import { cellReader, rowCards, textOf } from '@/cards/row-cards';
import type { BottomButton } from '@/frame/bottom-bar';
import { isBusy, runCommand } from '@/frame/commands';
import { closes, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import { asksForApprovers, tellsOpener } from '@/frame/tool-replies';
import type { ListPage } from '@/list/list-page';
import { askStock, type Stock } from '@/list/product-stock';
import type { Report } from '@/list/report';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';

const page = () => window.newApp as ListPage | undefined;

const opensWith = (word: string) => Boolean(currentWindow()?.url?.includes(word));
/** A document has its own unit for each product. */
const isForDocument = () => opensWith('fromtype');
const choosesTools = () => opensWith('ProcessReportToolsAppoint');

// Cards

const unitColumn = () => (isForDocument() ? 'unit' : 'unitjb');

type PerUnit = Record<string, string | number>;

/** The cell holds a text for each unit. */
const perUnit = ({ text }: CardItem) => (String(text).includes('{') ? parseJson<PerUnit>(text) : undefined);

const unitAndStock =
  (stock: Stock): Step =>
  ({ item, cell }) => {
    const units = perUnit(item);
    if (!units) return;
    const unit = textOf(cell(unitColumn()));
    Object.assign(item, {
      text: units,
      value: units[unit] ?? '',
      canChange: Object.keys(units).length > 1 && !isForDocument(),
      kcNum: stock(item.ord, unit),
      caption: t('库存数量'),
      type: 'unitCanChange',
    });
  };

const priceOfUnit: Step = ({ item, cell }) => {
  const prices = perUnit(item);
  if (!prices) return;
  const value = prices[textOf(cell(unitColumn()))] ?? '';
  Object.assign(item, { text: prices, value, type: 'productPrice' });
};

/** A tap on the stock chooses the tool. */
const stockButton: Step = ({ card, item }) =>
  card.buttons.push(Object.assign(item, { type: 'panel', text: 'nbsp' })) > 0;

const rules = (stock: Stock): CardRule[] => [
  [{}, ({ item, cell }) => void (item.ord = cell('ord') as CardItem['ord'])],
  [{ when: ({ item }) => item.caption === t('产品价格') }, captioned('建议售价')],
  [{ caption: '产品图片' }, picture],
  [{ when: ({ field }) => field?.url && field.uitype === 'add' }, button],
  [{ when: ({ field }) => field?.type === 'message' }, button],
  [{ control: 'red', when: ({ field }) => field?.text === t('加入合同') }, button],
  [{ column: 'cpname' }, title],
  [{ column: ['unitjb', 'price2jy'] }, hidden],
  [{ when: ({ field }) => field?.text === '{@price2jy}/{@unitname}' }, hidden],
  [{ column: 'units' }, unitAndStock(stock)],
  [{ column: 'unitPrices' }, priceOfUnit],
  [{ when: ({ item }) => choosesTools() && item.caption === t('库存数量') }, stockButton],
  [{ when: ({ item }) => choosesTools() && item.caption === t('建议售价') }, hidden],
  [{}, line],
];

/** The user sees the product in another unit than the list has it in. */
const hasOwnUnit = (card: ListCard) =>
  card.fields.some(({ type, text, value }) => {
    const units = type === 'unitCanChange' ? (text as PerUnit) : undefined;
    return units && value !== (units[textOf(cardCell(card, unitColumn()))] ?? '');
  });

const ask = latest();

/** The cards come with the stock of their products. Where the user has chosen a unit, further products leave it. */
export async function showProducts(answer: ListAnswer, list: ListPage): Promise<void> {
  const table = 'body' in answer ? answer.body.source?.table : undefined;
  if (!table) return;
  list.page = table.page ?? list.page;
  const rows = table.rows ?? [];
  const cellsOf = cellReader((table.cols ?? []).map(({ id }) => id));
  const products = rows.map(cellsOf).map((cell) => [cell('ord'), cell(unitColumn())] as const);
  await ask(askStock(products), (stock) => {
    const kept = list.pageIndex > 1 ? list.list.filter(hasOwnUnit) : [];
    const known = new Map(kept.map((card) => [cardCell(card, 'ord'), card]));
    const made = rowCards(table, rows, rules(stock), list);
    list.list = made.map((card) => known.get(cardCell(card, 'ord')) ?? card);
  });
}

// Bars

const isConfirm = ({ caption }: ToolButton) => Boolean(caption?.includes(t('选好了')));

/** Takes the buttons of the bars out of the tools that the server sends for the top bar. */
export function takeBars(answer?: PageDocument): void {
  const list = page();
  if (!answer?.body || !list) return;
  const report = answer.body.report as Report | undefined;
  const tools = report?.tools ?? [];
  const kind = (ico: string) => tools.filter((tool) => tool.ico === ico);
  const bar: ListPage['bottomBtns'] & { btns: ToolButton[] } = {
    btns: kind('contractlist').map((tool) => ('nums' in tool ? Object.assign(tool, { nums: 0 }) : tool)),
  };
  for (const tool of kind('contractbill')) {
    const [nums = '', price] = (tool.url ?? '').split('|');
    if (isConfirm(tool)) bar.btn = tool;
    else bar.proInfo = Object.assign(tool, { nums, price });
  }
  list.bottomTools.btns = bar.btns.map(({ action, caption, ico, url }) => {
    const blank = { id: '', dbname: '', text: '', style: '' };
    return { ...blank, type: 'confirm', action, caption, ico, url, method: ico };
  });
  // Nothing is counted in that bar.
  list.bottomTools.onlyHasBtns = true;
  if (report) report.tools = tools.filter(({ caption }) => caption?.includes(t('高级检索')));
  list.bottomBtns = bar;
  Object.assign(answer.body, { bottomBtns: bar });
}

/** A button of the bar under the management of products. */
export async function runBarButton(button: BottomButton): Promise<void> {
  const list = page();
  if (isBusy() || !list) return;
  const url = window.getvirurl(button.url || button.openurl);
  const envelope = window.getParams(null, list.qvml.body.model, button.action);
  await runCommand({ url, envelope, button }, [
    nothingCame,
    tellsOpener,
    ({ script }) => void (script && app.sendMessage('onRefreshMessage')),
    runsScript,
    asksForApprovers,
    closes,
    tells,
    ({ document }) => (document.body?.model === 'panel' ? 'ends' : undefined),
    opensPage,
  ]);
}

// Tools

/** A tool as the list of the production report names its columns. */
interface ToolEntry {
  ProductID: unknown;
  UnitName: unknown;
  NeedNum: number;
  TotalNum: number;
  ProTitle: unknown;
  ProOrder: unknown;
  ProType: unknown;
}

declare global {
  interface ListHooks {
    /** How often a tool was chosen. */
    totalCount?: number;
  }
}

const textAt = (items: CardItem[] = [], place = 0) => items[place]?.text;

/** Each tap counts one more of the tool. */
export function chooseTool({ ord, value }: CardItem): void {
  const list = page();
  if (!list) return;
  const chosen = list.productList as ToolEntry[];
  const known = chosen.find((entry) => entry.ProductID === ord && entry.UnitName === value);
  if (known) known.NeedNum += 1;
  else {
    const { headers, fields } = list.list.find((card) => cardCell(card, 'ord') === ord) ?? {};
    chosen.push({
      ProductID: ord,
      UnitName: value,
      NeedNum: 1,
      TotalNum: 0,
      ProTitle: textAt(headers),
      ProOrder: textAt(fields),
      ProType: textAt(fields, 1),
    });
  }
  const hooks = window as unknown as ListHooks;
  const count = (hooks.totalCount = (hooks.totalCount ?? 0) + 1);
  const { btn, proInfo } = list.bottomBtns;
  if (btn) btn.caption = `${t('选好了')}(${count})`;
  if (proInfo) proInfo.nums = count;
}
