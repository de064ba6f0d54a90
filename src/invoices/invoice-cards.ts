/** The cards of the folder of invoices: what an invoice is, what it comes to, and whether it can be claimed. */
import { cardCell, type ListCard } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { anyLine, plainButtons, textIn } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { statusTags } from '@/cards/status-tags';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';

export interface InvoiceCard extends ListCard {
  id?: unknown;
}

/** An amount with the decimals of the page. */
export const moneyText = (amount: number): string =>
  fixedDecimals(amount, Number(windowDocument()?.header.moneybit ?? Bill.dot.money) || 0);

const asItIs: Step = ({ item, value }) =>
  void (item.text = typeof value === 'number' ? value : textOf(value));

const total: Step = ({ item }) => void (item.text = moneyText(readNumber(textIn(item)) || 0));

const status: Step = ({ card, item, page }) => {
  const tags = statusTags(textIn(item), (word) => page.testStatus(word)).filter(({ text }) => text);
  card.status = tags.map((tag) => ({
    ...tag,
    text: tag.text.includes('【') ? tag.text.slice(1, -1) : tag.text,
  }));
  return true;
};

/** A text may name other columns. */
const filled: Step = ({ item, cell }) => {
  if (textIn(item).includes('@') && !textIn(item).includes('</'))
    item.text = fillTemplate(textIn(item), cell, { placeholders: ['@name'], once: true });
};

export const invoiceRules: CardRule[] = [
  [{}, asItIs],
  [{ named: '发票总额' }, total],
  [{ caption: '状态' }, status],
  [{ named: 'bxBtn' }, plainButtons],
  [{}, filled, anyLine],
];

export const idOf = (card: ListCard): unknown => cardCell(card, 'id');
export const amountOf = ({ fields }: ListCard): number => Number(fields[3]?.text) || 0;

const open = ['部分报销', '待报销'];
const hasStatus = ({ status: [first], fields }: ListCard, words: string[]) =>
  fields.length > 3 && words.some((word) => first?.text.includes(t(word)));

/** Invoices in any other state aren't shown. */
export const isInvoice = (card: ListCard): boolean => hasStatus(card, [...open, '已报销']);

/** Something of the invoice is still to be claimed. */
export const isOpen = (card: ListCard): boolean => hasStatus(card, open) && amountOf(card) > 0;
