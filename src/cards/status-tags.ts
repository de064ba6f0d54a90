/** Status words and their colours. */
import type { StatusTag } from './card';

export type StatusClass = 'failed' | 'noneed' | 'ing' | 'success' | 'yellow' | 'blue' | 'default' | 'empty';

export interface StatusWords {
  /** First the class that has the status itself among its words, */
  exact: [StatusClass, string[]][];
  /** then the first one with a word that the status holds. */
  held: [StatusClass, string[]][];
}

const words = (list: string) => list.split(' ');

/** The words of most lists, with what a single one also knows. */
const heldWords = (moreFailed: string[] = [], moreSuccess: string[] = []): StatusWords['held'] => [
  [
    'failed',
    words(
      '不通过 未通过 未开始 未成功 未领用 超期 延期 滞期 废止 作废 失败 否决 退回 不合格 宕机 异常 禁用 取消 停用',
    ).concat(moreFailed),
  ],
  ['noneed', words('不 无 草稿 生成')],
  ['ing', words('待 未 部分 中 计划')],
  [
    'success',
    words(
      '启用 验收通过 已 全公开 超量入库 完毕 完成 审核通过 审批通过 正式报价 成功报价 超量执行 分配结束 合格 正常 盘点结束',
    ).concat(moreSuccess),
  ],
];

export const reportWords: StatusWords = {
  exact: [
    ['yellow', ['已响应']],
    ['blue', ['已分析', '已纠正']],
    ['default', ['已关闭']],
    ['success', ['通过']],
    ['failed', ['终止']],
  ],
  held: heldWords(['新问题'], ['超量上料']),
};

/** Servers wrap some words in a tag for their colour. */
export function withoutTag(text: string): string {
  if (!text.includes('<') || !text.includes('>')) return text;
  const [before = '', ...after] = text.split('>');
  return [before, after.join('>')].map((part) => part.split('<')[0]).join('');
}

/** The word in Chinese; in a list of words each of them. */
const inChinese = (text: string) =>
  window
    .loadChineseWord(text)
    .split(/([、：，])/)
    .map((part) => window.loadChineseWord(part))
    .join('');

export function statusClass(
  status: string | number | null | undefined,
  { exact, held }: StatusWords = reportWords,
): StatusClass {
  const word = inChinese(
    withoutTag(String(status ?? ''))
      .replace('【', '')
      .replace('】', '')
      .trim(),
  );
  if (!word) return 'empty';
  const [found] =
    exact.find(([, words]) => words.includes(word)) ??
    held.find(([, words]) => words.some((part) => word.includes(part))) ??
    [];
  return found ?? 'default';
}

/** The tags of a cell, which holds one status or several. */
export const statusTags = (text: string, classOf: (status: string) => string = statusClass): StatusTag[] =>
  text.split('|').map((status) => ({ text: status, className: `list-status-${classOf(status)}` }));

/** The class of a status on lists where other words have none. */
export function heldClass(text: string, held: StatusWords['held'], exact: StatusWords['exact'] = []): string {
  const found = statusClass(text, { exact, held });
  return found === 'default' || found === 'empty' ? '' : found;
}

const ownPageWords: StatusWords['held'] = [
  ['failed', words('未通过 未开始 未成功 未领用 超期 延期 滞期 废止 作废 失败 否决 退回 不合格 宕机 异常')],
  ['noneed', words('不 无')],
  ['ing', words('待 未 部分 中 审批')],
  [
    'success',
    words(
      '已 全公开 超量入库 完毕 完成 审核通过 审批通过 正式报价 成功报价 超量执行 分配结束 合格 正常 盘点结束',
    ),
  ],
];

const moneyWords = (moreFailed: string[] = [], moreSuccess: string[] = []): StatusWords['held'] => [
  ['failed', words('未通过 未开始 未成功 未领用 超期 延期 滞期 废止 作废 失败 否决 退回').concat(moreFailed)],
  ['noneed', words('不 无')],
  ['ing', words('待 未 部分 中')],
  [
    'success',
    words('已 全公开 完毕 完成 审核通过 审批通过 正式报价 成功报价 超量执行 分配结束').concat(moreSuccess),
  ],
];
const reportedWords = moneyWords();
const expenseWords = moneyWords(['不合格'], ['超量入库', '合格']);

/** The same in finance reports, ... */
export const financeStatus = (text: string): string => heldClass(text, reportedWords);
/** ... and in lists of expenses. */
export const expenseStatus = (text: string): string => heldClass(text, expenseWords);

const wordsFor = (kind: StatusClass, ...more: string[]): StatusWords['held'][0] => [
  kind,
  [...ownPageWords.find(([known]) => known === kind)![1], ...more],
];
const failedWords = wordsFor('failed', '报废');
const openWords = [wordsFor('noneed'), wordsFor('ing')];
const pickedInvoiceWords = [wordsFor('success', '延期'), failedWords, ...openWords];
const pickedRowWords = [failedWords, wordsFor('success'), ...openWords];

/** The same where invoices are picked: what has been done counts first. */
export const pickedInvoiceStatus = (text: string): string => heldClass(text, pickedInvoiceWords);
/** The same where rows are picked for a field. */
export const pickedRowStatus = (text: string): string => heldClass(text, pickedRowWords);

/** The same on the home of site workers. */
export const laborStatus = (text: string): string => heldClass(text, heldWords(), [['success', ['通过']]]);

const vehicleWords = ownPageWords.map(([kind, known]): StatusWords['held'][0] => [
  kind,
  known.filter((word) => word !== '审批'),
]);

/** The same for vehicles: one that has been approved is no longer waiting. */
export const vehicleStatus = (text: string): string => heldClass(text, vehicleWords);

/** The same for lists with pages of their own: warnings, and what is to be packed. */
export const ownPageStatus = (text: string): string => heldClass(text, ownPageWords);
