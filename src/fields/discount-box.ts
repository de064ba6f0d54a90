/** The field in which the discount on a sales document is entered: what it shows and allows, and whom it tells. */
import { fieldCallback } from '@/document/field-callback';
import { readNumber } from '@/document/numbers';
import { amountBeforeDiscount } from '@/document/sales-discount';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { readCall, readLiteral } from '@/shell/literals';
import type { Field } from '@/shell/page-document';

const numberOf = ({ value }: Field) => readNumber(value) || 0;

/** The fields that are shown. */
export function discountFields({ children = [] }: Field): Field[] {
  const [kind, amount, rate] = children;
  if (children.length !== 3) return [];
  const entered = [amount!, rate!][numberOf(kind!)];
  return entered ? [kind!, entered] : [kind!];
}

function highest({ dbname = '' }: Field): number | undefined {
  if (dbname === 'c_yhmoney') return amountBeforeDiscount();
  if (dbname.includes('yhmoney')) return readNumber(window.newApp?.bottomTools?.info.price);
  return dbname.includes('zk') ? 1 : undefined;
}

export function changeDiscount(input: Field, index?: number): void {
  const most = highest(input);
  if (most !== undefined && numberOf(input) > most) {
    input.value = input.text = input.currentValue = most;
    ui.toast(`${t('不可超过上限')}：${most}`);
  }
  const callback = fieldCallback(input);
  if (!input.dbname?.startsWith('c_') || !callback) {
    window.HandleYHDivFormul(input, index);
    return;
  }
  const call = readCall(/^client:(.*)/s.exec(callback.procname ?? '')?.[1] ?? '');
  if (call?.name !== 'HandleFieldFormul') return;
  try {
    const [name, places] = call.args.map(readLiteral) as [string, number];
    window.HandleFieldFormulSales(numberOf(input), name, places);
  } catch (error) {
    console.warn(error);
  }
}

/** Tells the server of a discount that was entered. Nothing comes of its answer, and no tap waits for it. */
export function reportDiscount(): void {
  const values = Bill.NetVerGetBillCBParams();
  const [discount] = window.newApp?.bottomTools?.preferentialInfo ?? [];
  for (const { dbname = '', value } of discount?.children ?? []) values.set(dbname, value);
  const envelope = window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', 'AutomxYhMoney');
  const options = { loadingAnim: 0, unguarded: true, dispensable: true } as const;
  postWithoutAsking(window.__currwin?.url ?? '', envelope, options).catch(console.warn);
}
