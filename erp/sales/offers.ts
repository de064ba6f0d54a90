/** Offers to customers: quotations whose prices are set against those that the company suggests. */
import { priceFor, round } from '../company/prices.ts';
import { call, run } from '../framework/answers.ts';
import { info, input, openedForm } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import type { ContractLine } from './contract-lines.ts';
import {
  checkLine,
  columns,
  computes,
  linePage,
  type Lines,
  money,
  postedLine,
  quotationPage,
} from './quotation-form.ts';

/**
 * The second argument is fixed at 1, so the quantity on the line has no influence on the suggested
 * price.
 */
const suggested = ({ product }: ContractLine) => priceFor(product, 1).price;

/**
 * Takes the place of the quotation's own price column, under the same `dbname`, and sets the
 * suggested price beside it.
 */
const prices: typeof columns = [
  input('priceIncludeTax', '含税单价', ({ price }) => price, { ...money, ...computes('priceIncludeTax') }),
  info('suggestsaleprice', '建议售价', suggested, money),
];

/**
 * The filter has to come before the insertion: afterwards it would remove the new price column
 * too, as both have the same `dbname`. The two price columns then follow the quantity, `num1`.
 */
const offer = quotationPage(
  columns
    .filter(({ header }) => header.dbname !== 'priceIncludeTax')
    .flatMap((column) => (column.header.dbname === 'num1' ? [column, ...prices] : column)),
  (request, line, lines) => {
    // The line is put into the open form first, because the edit page looks it up among the lines
    // of that form.
    lines.put(line);
    return openLineOn(request, 'PriceMobileOfferEdit.ashx');
  },
);

const linesOf = (request: PageRequest) => openedForm<{ lines: Lines }>(request).lines;

/** The price is a share of the suggested one, and an amount. */
const adjustment = (line: ContractLine) => [
  field.money('SuggestionPrice', '建议售价', suggested(line), readonly),
  field.number('AdjustTheProportion', '调整比例(%)', 100, computes('AdjustTheProportion')),
  field.money(
    'AdjustmentAmount',
    '调整金额',
    round(line.price - suggested(line)),
    // A bound of 0 says that it may be negative.
    { ...computes('AdjustmentAmount'), min: 0 },
  ),
];

/**
 * Edits one line of an offer that is still open. The lines belong to the opened form, and `open`
 * and `held` both reach them through `linesOf`, so what is saved here is found there.
 */
const offeredLine = formPage<Lines>({
  open(request) {
    const lines = linesOf(request);
    const line = lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除');
    // The adjustment goes in as the second group, right after the first one of the usual line
    // page. With a price of 90 against a suggested 100 it shows an amount of -10.
    const { groups } = linePage(line, lines);
    return {
      title: '报价明细编辑',
      ord: line.id,
      groups: [
        ...groups.slice(0, 1),
        field.group('adjustment', '参考价', adjustment(line)),
        ...groups.slice(1),
      ],
    };
  },
  held: linesOf,
  save(request, lines) {
    const line = postedLine(request, lines);
    // Checked before `put`, so that a line that is refused here does not get into the list.
    checkLine(line);
    lines.put(line);
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

const folder = 'sysn/view/sales/price/';

export const pages: Pages = {
  [`${folder}PriceMobileOffer.ashx`]: offer,
  [`${folder}PriceMobileOfferEdit.ashx`]: offeredLine,
};

/**
 * The edit page has no entry, as it needs an open offer and a line in its address.
 */
export const entries: Entry[] = [
  { title: '参考价报价', ico: 'sales', url: `${folder}PriceMobileOffer.ashx` },
];

export const english = {
  参考价报价: 'Offer by suggested prices',
  报价明细编辑: 'Edit line',
  参考价: 'Suggested price',
  '调整比例(%)': 'Share of it (%)',
  调整金额: 'Adjusted by',
};
