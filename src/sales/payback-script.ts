/** What follows from each other in an instalment, and what a new one by progress starts with. */
import { shownList } from '@/document/detail-list';
import type { CardField } from '@/document/detail-rows';
import { type Cells, formulaCall, writeCells } from '@/document/line-formulas';
import { fixedDecimals } from '@/document/numbers';
import { type EditorScript, form } from '@/editor/editor-script';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { PlanRecord } from './instalments';
import type { PaybackPlan } from './payback-plan';

const plan = () => form() as PaybackPlan;

const percent = (value: Cell) => Bill.FormatNumber(value as string, Bill.dot.ratebit || 2);

/** An amount gives its share of the whole, and a share its amount. */
function follow(column: string, amount: Cell, share: Cell, moneyPlaces: number): Cells {
  const whole = Number(plan().PayFPMoney);
  const money = (value: Cell) => Bill.FormatNumber(value as string, moneyPlaces);
  const given = Number(column === 'PayPercentage' ? share : amount);
  if (column === 'PayPlanMoney') {
    if (given < 0) return { PayPercentage: percent(0) };
    if (given > whole) return { PayPlanMoney: plan().PayFPMoney, PayPercentage: percent(100) };
    return { PayPercentage: percent(whole ? (given / whole) * 100 : 0) };
  }
  if (column !== 'PayPercentage') return { PayPlanMoney: money(amount), PayPercentage: percent(share) };
  if (given > 0) return { PayPlanMoney: money((given / 100) * whole) };
  ui.toast(t('回款金额必须大于0！'));
  return { PayPlanMoney: money(0) };
}

function change(field: Field, position = -1): void {
  const list = shownList(form());
  const { card, line } = list.lineAt(position) ?? {};
  if (!card || !line) return;
  const { column, places } = formulaCall(field) ?? { column: field.dbname ?? '', places: undefined };
  const typed = field.value || '';
  const cell = (name: string) => (name === column ? typed : line.get(name));
  const moneyPlaces = places ?? (Number(windowDocument()?.header.moneybit) || 2);
  const follows = follow(column, cell('PayPlanMoney'), cell('PayPercentage'), moneyPlaces);
  writeCells(line, card, { [column]: typed, ...follows }, field);
  // The entry stands, and what it was cut to is saved.
  if (column in follows) (field as CardField).outdated = field.value;
}

/** A new instalment by progress has the share that is left. */
function addRows(): void {
  const { details, percentPrice, FKDays, qvml } = plan();
  const left = 100 - Number(percentPrice);
  plan().addInstalment(details, {
    Inx: details.rows.length + 1,
    ExcuteStep: -1,
    StageType: 1,
    PaybackRatio: left > 0 ? fixedDecimals(left, qvml.header.numberbit) : 0,
    FkDays: FKDays,
  });
}

export const paybackScript: EditorScript = {
  hooks: { handleFieldFormul: change, addRows },
  commands: {
    /** The plan was saved: the contract's form shows it. */
    savestage: (record: PlanRecord) => app.sendMessage('SysRefreshPlan_hk', record),
  },
};
