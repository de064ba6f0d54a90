/** What the cards of expenses say. Their columns have no fixed names: places count. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { phrase, t } from '@/shell/language';
import type { ExpensePage } from './expense-page';

export interface ExpenseLine {
  /** As markup, like all texts of the server. */
  name: CardField['value'];
  amount?: string;
  /** The amount that an approver may change. */
  changes?: CardField;
  lines: { title?: string; text: CardField['value'] }[];
  warning?: string;
  files?: CardField;
}

type Reader = (card: DetailCard, page: ExpensePage) => ExpenseLine;

const joined = (...values: CardField['value'][]) => values.map((value) => value ?? '').join(' ');
const line = ({ title, value }: CardField = {}) => ({ title, text: value });

const claimed: Reader = (card, page) => {
  const [name, count, remark] = card.infos.pInfos;
  return {
    name: name?.value,
    amount: page.getMxMoneyValue(card, 3),
    lines: [{ text: phrase(count?.value ?? '', t('张')) }, { text: remark?.value }],
    warning: card.verifyMsg,
  };
};

const applied: Reader = ({ infos: { pInfos }, details }) => ({
  name: details[1]?.text,
  lines: [line(details[3]), line(pInfos[0])],
});

const appliedToApprove: Reader = ({ infos: { pInfos }, details }) => {
  const currency = details[4]?.value;
  const [asked, amount, files] = pInfos;
  return {
    name: details[1]?.text,
    amount: joined(currency, amount?.value),
    changes: amount,
    lines: [{ title: asked?.title, text: joined(currency, asked?.value) }, line(details[3])],
    files,
  };
};

const claimedToApprove: Reader = ({ infos: { pInfos } }) => {
  const share = pInfos[5];
  const percentage = Number(share?.value) > 0 ? `${share!.value}%` : share?.value;
  return {
    name: pInfos[0]?.text,
    amount: String(pInfos[8]?.value ?? ''),
    changes: pInfos[8],
    lines: [
      ...[7, 1, 6, 2, 3, 4].map((place) => line(pInfos[place])),
      { title: share?.title, text: percentage },
    ],
    files: pInfos[9],
  };
};

/** By the names of the lists. */
export const expenseLines = {
  BxDetailList: claimed,
  paysqList: applied,
  appPaylist: appliedToApprove,
  BxApproveDetailList: claimedToApprove,
} satisfies Record<string, Reader>;
