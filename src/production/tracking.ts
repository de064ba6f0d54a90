/**
 * The pages on which the production of a contract or an order is followed: down to its products, their dispatches, and
 * the processes of one dispatch. Here is what these pages share.
 */
import { readNumber } from '@/document/numbers';
import { readService } from '@/own-pages/service';
import { addressValue, newerPages } from '@/shell/addresses';
import { t } from '@/shell/language';
import { openSubPage } from '@/shell/open-page';
import { currentWindow } from '@/shell/surface';

/** A number, or one that the server has written. */
export type Amount = number | string;

/** A word about where something stands, and the state that colours it; without one it stays plain. */
export interface Tag {
  text: string;
  state?: string;
}

type States = Record<string, string | undefined>;

/** How something stands to its deadline, by the server's code. */
export const head_status: States = {
  0: 'over-prod',
  1: 'will-prod',
  2: 'finish-prod',
  3: 'finish-prod',
  4: 'no-prod',
};

/** How far its production is. */
export const pro_status: States = {
  0: 'no-prod',
  1: 'wait-prod',
  2: 'proding',
  3: 'overtime-prod',
  4: 'finish-prod',
};

export const stateOf = (states: States, code: unknown) => states[String(code)];

/** How many percent of a whole an amount is, for a bar to show; at most all. */
export function shareOf(part: Amount, whole: Amount): number {
  const share = (readNumber(part) / readNumber(whole)) * 100;
  return share > 0 ? Math.min(100, share) : 0;
}

/** Yes or no as the server writes it for taps. */
export const isTrue = (value: unknown) => String(value) === 'true';

const SERVICE = '/json/sale/Contract/ContractBoardApp.ashx';

/** An answer lacks what was asked for: the user is told. */
function refuse(): never {
  window.alert(`${t('错误信息：')}${t('访问不太顺畅，请稍后再试')}`);
  throw new Error('The answer lacks what was asked for');
}

export const given = <Value>(value: Value | null | undefined): Value => value ?? refuse();
export const listOf = <Row>(list: Row[]): Row[] => (Array.isArray(list) ? list : refuse());

/** Asks the service behind these pages. Whatever goes wrong, the user has been told of it when this rejects. */
export async function askTracking<Data extends object>(
  actionName: string,
  parameters: Record<string, Amount>,
): Promise<Data> {
  const query = Object.entries({ actionName, ...parameters })
    .map(([name, value]) => `${name}=${addressValue(value)}`)
    .join('&');
  const url = `${newerPages()}${SERVICE}?${query}`;
  const answer = await readService<{ Data?: Data | null }>(url, window.getParams(), { unguarded: true });
  return given(answer.Data);
}

/** What the opener hands to one of these pages. */
export const openedWith = <Data extends object>() =>
  (currentWindow() as { data?: Partial<Data> } | undefined)?.data;

/** Opens the next of these pages over this one. */
export function openTracking(page: 'pg-list' | 'pg-detail' | 'pg-progress', data: object): void {
  const { zindex = 0 } = currentWindow()?.getStyle() ?? {};
  openSubPage(`view/produce/${page}`, { data }, zindex + 1)?.show('pop-in');
}
