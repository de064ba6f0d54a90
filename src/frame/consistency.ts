/** Sales documents are checked against one another before they are saved. The server may have a question then. */
import { isSet } from '@/document/values';
import { postWithoutAsking } from '@/shell/consent';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { serviceEnvelope } from './plain-envelope';

interface Check {
  page: string;
  params: Record<string, unknown>;
  /** A check that fails doesn't keep the document from being saved. */
  mayFail?: boolean;
}

/** By the title of the bill, from its values and the query of its page. */
const checks: Record<string, (values: Map<string, unknown>, query: URLSearchParams) => Check | undefined> = {
  报价修改(values, query) {
    const ChanceID = values.get('Chance');
    const PriceID = query.get('ord');
    if (!isSet(ChanceID) || !PriceID) return undefined;
    return {
      page: '../../../../../../SYSN/view/sales/price/Price.ashx',
      params: { PriceID, ChanceID, __msgid: 'CanSave' },
    };
  },
  合同添加(values, query) {
    const ChanceID = values.get('chance');
    const PriceID = query.get('fromId');
    if (!isSet(ChanceID) || !PriceID) return undefined;
    return {
      page: '../../../../../../sysn/view/sales/contract/MobilContract.ashx',
      params: { ChanceID, PriceID, __msgid: 'CanSaveContract' },
      mayFail: true,
    };
  },
  项目添加(values) {
    const ContractID = values.get('Contract');
    if (!ContractID) return undefined;
    return {
      page: '../../../../../sysn/view/sales/project/Chance.ashx',
      params: { ContractID, __msgid: 'HasPriceContract' },
    };
  },
};

/** Whether the bill may be saved. */
export async function isConsistent(): Promise<boolean> {
  const { url = '', body } = windowDocument() ?? {};
  const title = Object.keys(checks).find((name) => t(name) === body?.bill?.ui?.title);
  const query = new URLSearchParams(url.split('?')[1]);
  const check = title && checks[title]!(Bill.NetVerGetBillCBParams(), query);
  if (!check) return true;
  try {
    return await isAgreed(window.getvirurl(check.page), serviceEnvelope('bill'), check.params);
  } catch {
    return Boolean(check.mayFail);
  }
}

/** Whether the server agrees to something, or else the user insists on it. Fails when the server isn't reached. */
export async function isAgreed(
  url: string,
  envelope: string,
  params: Record<string, unknown>,
): Promise<boolean> {
  const doubt = doubtIn(
    await postWithoutAsking<Answer>(url, envelope, { params: { ...params, silent: true } }),
  );
  return !doubt || agrees(doubt);
}

type Answer = PageDocument | string | undefined;

/** What the server has to say against it; nothing when it is fine. */
function doubtIn(answer: Answer): string | undefined {
  const text = typeof answer === 'object' ? answer.body?.message?.text || answer.header?.message : answer;
  return text?.trim().toLowerCase() === 'ok' ? undefined : text;
}
