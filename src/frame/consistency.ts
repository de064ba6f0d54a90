/** Sales documents are checked against one another before they are saved. The server may have a question then. */
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';

interface Check {
  page: string;
  params: Record<string, unknown>;
  /** A check that fails doesn't keep the document from being saved. */
  mayFail?: boolean;
}

const isGiven = (value: unknown) => Boolean(value) && value !== '0';

/** By the title of the bill, from its values and the query of its page. */
const checks: Record<string, (values: Map<string, unknown>, query: URLSearchParams) => Check | undefined> = {
  报价修改(values, query) {
    const ChanceID = values.get('Chance');
    const PriceID = query.get('ord');
    if (!isGiven(ChanceID) || !PriceID) return undefined;
    return {
      page: '../../../../../../SYSN/view/sales/price/Price.ashx',
      params: { PriceID, ChanceID, __msgid: 'CanSave' },
    };
  },
  合同添加(values, query) {
    const ChanceID = values.get('chance');
    const PriceID = query.get('fromId');
    if (!isGiven(ChanceID) || !PriceID) return undefined;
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

/** Whether the bill may be saved; asks the user where the server has a question. */
export async function isConsistent(): Promise<boolean> {
  const { url = '', body } = windowDocument() ?? {};
  const title = Object.keys(checks).find((name) => t(name) === body?.bill?.ui?.title);
  const query = new URLSearchParams(url.split('?')[1]);
  const check = title && checks[title]!(Bill.NetVerGetBillCBParams(), query);
  if (!check) return true;
  const request = {
    model: 'bill',
    session: stored('session'),
    datas: [
      { id: 'ClientHostUrl', val: info.hosturl },
      { id: '__RealDomJSON', val: '' },
    ],
  };
  const params = { ...check.params, silent: true };
  let answer: unknown;
  try {
    answer = await post<unknown>(window.getvirurl(check.page), request, { params });
  } catch {
    return Boolean(check.mayFail);
  }
  if (typeof answer !== 'string' || answer.toLowerCase() === 'ok') return true;
  return (await ui.confirm(answer, { btns: [t('取消'), t('确定')] })) === 'confirm';
}
