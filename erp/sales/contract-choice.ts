/** The contract whose production is followed is chosen from a short list. */
import type { Contract } from '../company/sales.ts';
import { listPage, placed } from '../framework/list.ts';
import type { Pages } from '../framework/page.ts';

const contracts = listPage<Contract>({
  title: '选择合同',
  rows({ company, query }) {
    const name = (query.get('query') ?? '').trim();
    return company.sales.contracts.filter(({ title }) => title.includes(name));
  },
  search: ({ title, code }) => [title, code],
  columns: placed<Contract>({
    0: { dbname: 'ord', value: ({ id }) => id },
    1: { dbname: 'title', caption: '合同主题', value: ({ title }) => title },
    2: { dbname: 'htid', caption: '合同编号', value: ({ code }) => code },
    3: { dbname: 'company', caption: '客户', value: ({ customer }) => customer.title },
    4: { dbname: 'date1', caption: '签订日期', value: ({ date }) => date },
    6: { dbname: 'state', caption: '合同状态', value: ({ state }) => state },
    7: { dbname: 'seller', caption: '销售人员', value: ({ seller }) => seller.name },
  }),
});

export const pages: Pages = {
  'SYSN/view/sales/contract/ContractSimpleList_Mobile.ashx': contracts,
};

export const english = { 合同状态: 'Status' };
