/** The confirmation of a payment: what it consists of, and the lists that stand behind its lines. */
import { cellContent } from '@/document/cells';
import { eventName } from '@/document/field-callback';
import { completeChange, forgetChange } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import type { NoneRecord } from '@/fields/none-control';
import type { Tick } from '@/fields/tick-control';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import type { Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from '@/editor/editor-page';
import { paymentPage } from './payment-pages';
import { Act, fieldEvent } from '@/document/questions';

/** The lists by the names of their fields. */
const lists: Record<string, string | undefined> = {
  BABalanceDetail:
    'AcceptanceList.ashx?Company={@Company}&CompanyName={@CompanyName}&BABalanceSaveInfo={@BABalanceSaveInfo}&Date1={@Date1}&Bz={@Bz}',
  AdvancesRecDetail:
    'AdvanceList.ashx?PaybackIds={@PaybackIds}&Company={@Company}&AdvancesRecSaveInfo={@AdvancesRecSaveInfo}&Bz={@Bz}',
  PayOutDetail:
    'PayoutList.ashx?Company={@Company}&Bz={@Bz}&PayOutMoney1Save={@PayOutMoney1Save}&Money1={@Money1}',
  ProductDetail:
    'ProductList.ashx?PaybackTypes={@PaybackTypes}&PaybackIds={@PaybackIds}&PaybackMode={@PaybackMode}&Ord={@Ord}&',
};

export async function openPaymentDetails(page: EditorPage, field: NoneRecord): Promise<void> {
  const { dbname = '', value, operationPosition = -1 } = field;
  const list = lists[dbname];
  if (!list || isBusy()) return;
  const isOfLine = dbname === 'ProductDetail';
  if (isOfLine) page.details.writeCards();
  const card = page.detailList[operationPosition];
  const line = isOfLine && card ? page.details.line(card) : undefined;
  const fields = fieldsOf(page.bill.groups);
  const query = fillTemplate(list, (name) => {
    const known = fieldNamed(fields, name);
    const found = known ? known.value : cellContent(line?.get(name)).value;
    return known || found !== undefined ? encodeURIComponent(String(found ?? '')) : undefined;
  });
  const url = paymentPage(query + (isOfLine ? String(value ?? '') : ''));
  const { model, action } = windowDocument()?.body ?? {};
  const command = { url, envelope: window.getParams(null, model, action), button: {} };
  await runCommand(command, [nothingCame, opensPage]);
}

const KINDS = 'PaybackTypeChangeCallBack';

function takeKinds(answer: PageDocument | string): void {
  const { callback = {} } = (typeof answer === 'object' && answer.body) || {};
  const { scripttext = '', newbill } = callback;
  if (newbill?.groups) window.dealPageData(callback);
  if (/window\.(?:ShowDirectMoneyGroup|ListView\.SVR_UpdateCellsValue)/.test(scripttext))
    runScript(scripttext);
}

/** The kinds of payment decide what else the form asks for. The server may refuse one. */
export async function changeKinds(option: Tick, field: Field, options: Tick[]): Promise<void> {
  if (eventName(field) !== KINDS) return;
  const { checked } = option;
  const ticked = options.filter((one) => one.checked);
  // The form posts the text of a field without a value.
  field.value = ticked.map(({ v }) => v).join(',');
  field.text = ticked.map(({ n }) => n).join(',');
  const act = new Act(fieldEvent(KINDS), takeKinds);
  const outcome = await completeChange(KINDS, () => act.ask());
  if (outcome !== 'refused') return;
  option.checked = !checked;
  forgetChange(KINDS);
}
