/** A manager decides about a contract. Once it is approved, its customer has to pay. */
import { receivablesOf } from '../company/receivables.ts';
import { askForDecision, message } from '../framework/answers.ts';
import { hidden } from '../framework/fields.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';

const approve: Page = (request) => {
  const { receivables, sales } = request.company;
  const contract = request.named(sales.contracts);
  if (contract?.state !== '待审批') return refuse('该合同已处理');
  if (!request.has('result')) return askForDecision(request, [hidden('level', 1)]);
  contract.state = request.number('result') === 1 ? '执行中' : '审批退回';
  if (contract.state === '执行中') receivables.unshift(...receivablesOf(contract, receivables));
  return message(request, '审批成功', { target: 'close' });
};

export const pages: Pages = { 'sysn/view/sales/contract/ContractApprove.ashx': approve };

export const english = {
  该合同已处理: 'This contract has been dealt with',
};
