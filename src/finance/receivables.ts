/** The report of what customers owe: several plans can be ticked, and confirmed each by itself or as one payment. */
import { cardCell } from '@/cards/card';
import type { ListScript } from '@/cards/list-script';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { FinanceList } from './finance-list';
import { paymentPage } from './payment-pages';

/** "1" confirms each plan by itself, "0" all of them as one payment. */
type Way = '0' | '1';

declare global {
  interface ListHooks {
    /** Confirms the ticked plans. */
    shenhe?(way: Way): void;
  }
}

const report = () => window.newApp as FinanceList;

function confirm(way: Way): Promise<void> | void {
  const ticked = report().list.filter(({ checked }) => checked);
  const ids = ticked.map((card) => cardCell(card, 'ord')).join();
  if (!ids) return ui.toast(t(way === '1' ? '无可批量收款的数据' : '无可合并收款的数据'));
  if (isBusy()) return undefined;
  const page =
    way === '1' ? `BatchAdd.ashx?paybackIds=${ids}` : `AddFirst.ashx?paybackIds=${ids}&paybackmode=2`;
  const command = {
    url: paymentPage(page),
    envelope: JSON.stringify({ session: stored('session') }),
    button: {},
  };
  return runCommand(command, [nothingCame, opensPage]);
}

export const receivables: ListScript<FinanceList> = {
  hooks: {
    showSelectGongxu: () => void (report().showListCheck = !report().showListCheck),
    shenhe: (way) => void confirm(way),
  },
};
