/** Shares the amounts of a claim out, class by class of expense: by ratio or by amount, which follow one another. */
import type { DetailCard } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { fixedDecimals, leadingNumber, withThousands } from '@/document/numbers';
import { type EditorScript, form } from '@/editor/editor-script';
import { Sum } from '@/editor/sum';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { moneyPlaces } from './amounts';

const cell = ({ details }: DetailCard, name: string) => fieldNamed(details, name);
/**
 * Empty or unreadable values count as 0, so sums and ratios stay numbers.
 */
const numberOf = (field?: Field) => leadingNumber(field?.value) || 0;
const ratePlaces = () => Number(windowDocument()?.header.ratebit) || 0;

/** Shares of one class that follow one another belong together. */
function classesOf(cards: DetailCard[]): DetailCard[][] {
  const classes: DetailCard[][] = [];
  let sort: Field['value'] | undefined;
  for (const card of cards) {
    const own = cell(card, 'Sort')?.value;
    // The first card always opens a class, even if it has no Sort. Sorts A, A, B, A make three
    // classes: two cards, one and one.
    if (!classes.length || own !== sort) classes.push([]);
    classes[classes.length - 1]!.push(card);
    sort = own;
  }
  return classes;
}

function arrange(): void {
  const { detailList: cards, details } = form();
  // The currency is taken from the first line and put before the budget of every card.
  const currency = cards[0] && details.line(details.keyAt(0) ?? '')?.get('BzIntro');
  for (const [position, card] of cards.entries()) {
    const [index, sort, budget] = ['@indexcol', 'Sort', 'RemainingBudget'].map((name) => cell(card, name));
    // The row keeps the number that the server gave it.
    if (index) index.value = index.text = index.outdated = position + 1;
    if (sort) sort.visible = false;
    if (!budget) continue;
    budget.text = `${String(currency ?? '')} ${budget.value ?? ''}`;
    // A budget of zero, below zero or without a number isn't shown.
    budget.visible = numberOf(budget) > 0;
  }
  // Positions run on from class to class: sizes 2, 1 and 1 give 0 to 1, 2 to 2 and 3 to 3.
  let startIndex = 0;
  for (const shares of classesOf(cards)) {
    const sum = new Sum();
    for (const share of shares) sum.add(numberOf(cell(share, 'Amount')));
    const totalAmount = fixedDecimals(sum.value, moneyPlaces());
    const endIndex = startIndex + shares.length - 1;
    const ofClass = { startIndex, endIndex, totalAmount, dotTotalAmount: withThousands(totalAmount) };
    for (const share of shares) {
      // keepInStep reckons with this total, which stays as it is while shares are edited and is
      // only added up anew by arrange.
      Object.assign(share, ofClass, {
        classTitls: cell(share, 'Sort')?.value,
        isFirstInGroup: share === shares[0],
        isLastInGroup: share === shares[shares.length - 1],
      });
    }
    startIndex = endIndex + 1;
  }
}

function keepInStep({ dbname, value }: Field, position?: number, row = position): void {
  const { detailList, details } = form();
  const card = detailList[row ?? -1];
  // Without a position the index is -1, so no card is found and nothing changes.
  if (!card) return;
  const total = Number(card.totalAmount) || 0;
  const [amount, ratio] = [cell(card, 'Amount'), cell(card, 'Ratio')];
  const entered = leadingNumber(value) || 0;
  if (dbname === 'Ratio' && amount) {
    // A ratio of 25 in a class of 3000 gives 750.
    amount.value = fixedDecimals(total * entered * 0.01, moneyPlaces());
  } else if (dbname === 'Amount' && ratio) {
    // 1000 of 3000 gives 33.3 with one place; a class without a total gives 0 instead of a
    // division by zero.
    ratio.value = fixedDecimals(total ? (entered / total) * 100 : 0, ratePlaces());
  }
  // The ratio is stored in the line in both directions, also when it was the amount that was
  // typed.
  details.line(card)?.set('Ratio', numberOf(ratio));
}

export const costSharing = (): EditorScript => ({
  hooks: {
    dealFtData: arrange,
    updateFtData: keepInStep,
    deleteMx({ position = -1 }: Field & { position?: number }) {
      const { details } = form();
      const card = details.rawCards()[position];
      if (!card) return;
      // Removed first and arranged afterwards, so that numbers, class borders and totals are made
      // from the cards that are left.
      details.remove([card]);
      arrange();
    },
    numberWithCommas: withThousands,
  },
});
