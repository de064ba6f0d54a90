/** Contracts: the form on which one is changed, and that of a new one, which knows its lines by other numbers. */
import { formValues } from '@/document/bill-values';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { isEmpty } from '@/document/values';
import { CardCalculation, type CardKind } from '@/editor/card-calculation';
import { updateEnteredCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan, type ScanForm } from '@/editor/form-scan';
import { type LinePrices, type PricedLines, takeLinePrices } from '@/editor/line-prices';
import type { QuantityRecord } from '@/fields/quantity-control';
import { savingBar } from '@/frame/bottom-bar';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { customerPage } from './customer-scan';
import { discountLayer } from './discount-layer';
import { mayOpen, planAddress, takePlan } from './instalments';
import { LadderPrices } from './ladder-price';
import { ofContract, ofNewContract } from './line-amounts';
import { ContractForm } from './sales-forms';

interface ContractKind {
  scan: Pick<ScanForm, 'page' | 'cameraPage' | 'scanValues' | 'query' | 'asksPlainly'>;
  line: CardKind;
  /** What the lines take of the prices of another quantity. */
  prices: PricedLines;
  /** Whether a quantity is priced already, though it may still be typed. */
  isReady(quantity: QuantityRecord): boolean;
  /** Where the line stands that the server's prices are for, given where something was changed last. */
  place(changed: number): number;
}

const SCAN_PAGE = 'ContractBillScan.ashx?fromtype=contractbill';

const changedContract: ContractKind = {
  scan: { page: 'ContractBill.ashx', query: ['company', 'invoiceType'] },
  line: ofContract,
  prices: {
    key: 'id',
    columns: ['Num1', 'PriceIncludeTax', 'PriceAfterTax', 'Money1'],
    neverFree: ['PriceIncludeTax'],
  },
  isReady: ({ isInFocus }) => !isInFocus,
  place: () => form().editDetailIndex,
};

const newContract: ContractKind = {
  scan: {
    cameraPage: () => customerPage(SCAN_PAGE),
    scanValues: formValues,
    asksPlainly: true,
  },
  line: ofNewContract,
  prices: {
    key: 'mxid',
    columns: ['PriceIncludeTax', 'PriceAfterTax', 'Money1', 'MoneyAfterTax'],
    keepsCards: true,
  },
  isReady: ({ value }) => !isEmpty(value),
  place: (changed) => changed,
};

type Prices = readonly LinePrices[];

function contract(kind: ContractKind) {
  const scan = new FormScan({
    fromtype: 'contractbill',
    message: 'contractbillscan',
    codePage: SCAN_PAGE,
    ...kind.scan,
  });
  const calculation = new CardCalculation(kind.line);
  /** -1 outside the lines. */
  let changed = 0;
  /** The line whose quantity is being typed. */
  let typed: Cell;

  const takeNew = (lines?: Prices | null, only?: DetailCard) =>
    takeLinePrices(kind.prices, lines && ladder.withoutTyped(lines), only);
  function takePrices(lines?: Prices | null): void {
    const line = form().detailList[kind.place(changed)];
    if (line) takeNew(lines, line);
  }
  const ladder = new LadderPrices<Prices>((lines, _, line) => {
    // Another line may have been touched since, and this one deleted.
    if (line) takeLinePrices(kind.prices, lines, line);
  });

  const hooks: EditorScript['hooks'] = {
    loadScript() {
      scan.start(form());
      const bar = savingBar('去结算', { nums: '0.00', price: '0.00' });
      const discount = { dbname: '', id: '', text: t('优惠'), type: 'discount' };
      form().bottomTools = { ...bar, btns: [discount, ...bar.btns], preferentialInfo: [] };
    },
    getResult: (code) => scan.takeCode(code),
    getIntoScanfPage: () => scan.openCamera(),
    handleFieldFormul(field: CardField & QuantityRecord, position = -1) {
      changed = position;
      calculation.change(field, position);
      const { detailList, details } = form();
      const card = detailList[position];
      const row = card && details.line(card)?.get(kind.prices.key);
      if (isEmpty(row)) return;
      const { dbname = '', value } = field;
      if (dbname in kind.line.rules) ladder.noteTyped(row);
      if (dbname !== 'num1') return;
      // Whoever only taps into a quantity keeps the price, which may be his own.
      const isOld = field.isKnown && typed !== row;
      typed = field.isInFocus ? row : undefined;
      if (isOld || !kind.isReady(field)) return;
      const from = 'billContractDetailChangeQuantity';
      ladder.request({ kind: 'BillContractDetailChangeQuantity', from, row, card, quantity: value });
    },
    showYHlayer: discountLayer,
  };
  const commands = { AddScanfItem: () => scan.showLines(), RefreshDetailPrices: takePrices };
  // Another customer has other prices for all lines.
  const takeAll = (lines?: Prices | null) => takeNew(lines);
  return { form: { page: ContractForm }, hooks, commands, takeAll };
}

/** The sheet that follows a save shows more of the payment. */
function showPayments(): void {
  for (const field of form().commitLayerData.body.fields) {
    const { applytype } = field as Field & { applytype?: string };
    if (applytype === 'commtotal') field.visible = true;
  }
}

export function contractForm(): EditorScript {
  const { commands, takeAll, ...script } = contract(changedContract);
  return {
    ...script,
    commands: {
      ...commands,
      UpdateContractBillDetailFields: takeAll,
      setMorePay: showPayments,
      'ListView.SVR_UpdateCellsValue': updateEnteredCell,
    },
  };
}

export function newContractForm(): EditorScript {
  const { commands, hooks, form: kind, takeAll } = contract(newContract);
  return {
    form: kind,
    hooks: {
      ...hooks,
      getPlanUrl: planAddress,
      linkboxFieldsNotNull: mayOpen,
      updatePlan_hk: takePlan,
    },
    commands: {
      ...commands,
      UpdateMobilContractDetailFields: takeAll,
    },
  };
}
