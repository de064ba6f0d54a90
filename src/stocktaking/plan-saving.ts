/** What is asked before a plan is saved, and what goes with it. */
import { formCommand, repliesWith, type SaveRules } from '@/editor/saving';
import { agrees } from '@/shell/dialogs';
import { withValues } from '@/shell/envelope';
import { t } from '@/shell/language';
import { maySave } from '@/shell/save-check';
import type { StockPlan } from './stock-plan';

const LOCKS_LATE = '盘点时间早于当前时间，锁库不生效，是否继续保存？';

/** Nothing goes in or out during the count; unless it should have begun already. The user agrees to that once. */
async function mayLock(plan: StockPlan): Promise<boolean> {
  if (!plan.isLockSortck || !plan.isLockSortckShowTips) return true;
  plan.isLockSortckShowTips = !(await agrees(t(LOCKS_LATE)));
  return !plan.isLockSortckShowTips;
}

export const planRules: SaveRules = {
  command(page, button) {
    const plan = page as StockPlan;
    plan.getShowStyle();
    if (!maySave()) return undefined;

    const isCallback = button.cmdkey === 'bill.callback';
    const command = isCallback ? formCommand(button, 'SysBillCallBack', button.dbname) : formCommand(button);
    const { choice } = plan;
    const envelope = choice ? withValues(command.envelope, [['isDetail', choice]]) : command.envelope;
    return { ...command, envelope, mayGo: () => mayLock(plan) };
  },

  steps: repliesWith(({ layers }) => {
    if (!layers.length) return undefined;
    window.addBillLayer(layers);
    return 'ends';
  }),
};
