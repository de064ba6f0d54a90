/** A new report of work takes its process from a plan, which is picked on a list. */
import { plainCell } from '@/document/cells';
import type { EditorPage } from '@/editor/editor-page';
import { openPicker } from '@/editor/row-adding';
import { type ReplyStep, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { addressValue } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

/** What the list tells of the plan that was picked. */
interface PickedPlan {
  sourceData?: { cols?: Pick<Field, 'dbname'>[]; row?: Cell[] };
}

/** Servers write the state of a form in Chinese, or in the user's language. */
export const isNewReport = ({ qvml }: Pick<EditorPage, 'qvml'>): boolean =>
  ['添加', t('添加')].some((word) => qvml.body.bill?.uistatetext?.includes(word));

export function listenForPlan(page: EditorPage, name?: string): void {
  page.cbName = name || `linkEvent_product_${Math.floor(Math.random() * 1000001)}`;
  app.addMessageEvent<PickedPlan | null>(page.cbName, (plan) => void (plan && takePlan(plan)));
}

export function openPlans({ cbName }: EditorPage): Promise<void> | void {
  const { url = '', header } = windowDocument() ?? {};
  const { id, querystring } = currentWindow() ?? {};
  const [page] = url.replace('ProcessReportScanf_Mobile', 'ProcedureProgresPlanList_Mobile').split('?');
  const caller =
    header?.version === 'net'
      ? `&__fielddbname=${addressValue(querystring?.dbname)}&__webviewid=${addressValue(id)}&__displayuitype=urlpage`
      : '';
  return openPicker({
    url: `${page}?IsAutoComplete=1${caller}&cbName=${cbName}`,
    envelope: window.getParams(null, 'bill', 'init'),
  });
}

const PICKED = 'OnWfpaidChange';

/** What follows from the plan is a script; anything else is a page of its own. */
const takesOver: ReplyStep = ({ script }) => {
  if (!script || script.includes('ui.CQVMLPage')) return undefined;
  runScript(script);
  return 'ends';
};

function takePlan({ sourceData = {} }: PickedPlan): Promise<void> {
  const { cols = [], row = [] } = sourceData;
  const values = Bill.NetVerGetBillCBParams()
    .set('__billbackevent', PICKED)
    .set('__billid', '')
    .set('wfpaid', plainCell(row[cols.findIndex(({ dbname }) => dbname === 'ID')]));
  const envelope = window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', PICKED);
  return runCommand({ url: window.getvirurl(currentWindow()?.url), envelope, button: {} }, [
    nothingCame,
    takesOver,
    opensPage,
  ]);
}
