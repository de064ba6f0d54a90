/** Saves a plan of instalments. */
import { nameOf } from '@/document/bill-values';
import { placeOf } from '@/document/detail-rows';
import { runBottomButton, type SaveRules } from '@/editor/saving';
import type { BottomButton } from '@/frame/bottom-bar';
import { plainEnvelope } from '@/frame/plain-envelope';
import { asksInPage, consentEnds, nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { textWithTasks } from '@/reporting/order-saving';
import { defaultsFirst, layoutValues, reportValues, withAnswers } from '@/reporting/report-values';
import { t } from '@/shell/language';
import { maySave } from '@/shell/save-check';
import type { PaybackPlan } from './payback-plan';

const rules = (plan: PaybackPlan): SaveRules => ({
  command({ qvml: { url = '' } }, button) {
    // By now, a template that was chosen last has brought its instalments.
    if (!plan.checkShares() || !maySave()) return undefined;
    const { amounts } = plan;
    // A private script may write the lists in its own way, and reads their rows.
    amounts.writeCards();
    const values = reportValues({ order: defaultsFirst, isFlat: true });
    const { list, field } = amounts;
    const task = placeOf(list?.headers ?? [], 'taskCol');
    if (list && task >= 0)
      values.set(
        nameOf(field),
        textWithTasks(list, (row) => row[task]),
      );
    for (const [name, value] of layoutValues()) values.set(name, value);
    return {
      url,
      envelope: plainEnvelope(withAnswers(values), 'bill', 'init', 'SysBillSave'),
      button,
    };
  },
  steps: [
    consentEnds,
    nothingCame,
    asksInPage,
    ({ script }) => {
      // Nothing else in the script counts then.
      if (!script.includes('window.AfterSaveConfim')) return undefined;
      ui.toast(t('保存成功'));
      ui.close();
      return 'ends';
    },
    runsScript,
    opensPage,
  ],
});

export const savePlan = (page: PaybackPlan, button: BottomButton): Promise<void> =>
  runBottomButton(page, button, rules(page));
