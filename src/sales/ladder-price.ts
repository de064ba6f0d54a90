/** What a line costs at another quantity: the server knows the price of each step. */
import type { DetailCard } from '@/document/detail-rows';
import { completeChange } from '@/document/form-changes';
import { decimals } from '@/document/line-rules';
import { lastAct } from '@/document/entries';
import { readNumber } from '@/document/numbers';
import { causedBy } from '@/document/questions';
import { takeIntoForm } from '@/document/seen-choices';
import { form } from '@/editor/editor-script';
import type { LineCalculation } from '@/editor/line-calculation';
import { lineNumber } from '@/editor/same-lines';
import { addressValue } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import { inOrder } from '@/shell/latest';
import type { Cell, PageDocument } from '@/shell/page-document';

export interface LadderQuestion {
  /** The kind of line, and where it stands, as the server calls them. */
  kind: string;
  from: string;
  /** The number of the line. */
  row: Cell;
  /** The card that shows it, on forms with several lines. */
  card?: DetailCard;
  quantity: Cell;
  /** Prices that the line has already. */
  more?: Record<string, Cell>;
  /** They stand: the answer only counts for other lines. */
  isPriced?: boolean;
}

/** What one piece costs at another quantity. */
export interface PiecePrice {
  ReturnPrice: number | string | null;
  ReturnPriceTax: number | string | null;
  /** The prices of the product were agreed with tax. */
  IsTaxWithScheme: boolean;
}

/** Whoever types one of these sets the price. Discount, tax and concession go with any price. */
export const pricing = new Set([
  'price1',
  'priceIncludeTax',
  'priceAfterTax',
  'priceAfterTaxClone',
  'moneyBeforeTax',
  'moneyAfterTax',
  'moneyAfterConcessions',
  'money1',
  'AdjustTheProportion',
  'AdjustmentAmount',
]);

/** On the page of a line, the price is taken as if it had been typed there. A quantity may have none of its own. */
export function takePiecePrice(calculation: LineCalculation, price: PiecePrice): void {
  const [column, value] = price.IsTaxWithScheme
    ? (['priceIncludeTax', price.ReturnPriceTax] as const)
    : (['price1', price.ReturnPrice] as const);
  if (value !== null && value !== '')
    calculation.take(column, Bill.FormatNumber(value, decimals('salePrice')), decimals('money'));
}

/** The data of an answer are JSON text, which some pages write as a text once more. */
function pricesIn<Prices>({ body }: PageDocument): Prices | undefined {
  const data = parseJson(body?.message?.data);
  const record = (typeof data === 'string' ? parseJson(data) : data) as { response?: Prices } | undefined;
  return record?.response ?? undefined;
}

const quantityOn = (card?: DetailCard) => readNumber(card?.infos.pNum.value);

/** Whether a line stands as it did when its price was asked for. */
type IsCurrent = (row: Cell) => boolean;

export class LadderPrices<Prices> {
  private readonly ask = inOrder();
  private asked = 0;
  /** The first question whose answer counts, by lines. */
  private readonly first = new Map<string, number>();
  /** The user's last act before he typed a price, by lines. */
  private readonly typed = new Map<string, number>();

  constructor(
    private readonly take: (prices: Prices, isCurrent: IsCurrent, card?: DetailCard) => void,
    /** Of several questions about a line, only the last one counts. Otherwise, each does until there is a newer answer. */
    private readonly takesLast = false,
  ) {}

  /** Asks for the price of a quantity. One that got lost is asked for once more before the form is saved. */
  request(question: LadderQuestion): void {
    const { kind, from, quantity, more = {} } = question;
    const cardNow = () => form().details.current(question.card);
    const asked = quantityOn(cardNow());
    const row = String(question.row ?? '');
    const number = ++this.asked;
    if (this.takesLast) this.first.set(lineNumber(row), number);
    const values = Object.entries({ rowId: row, quantity, ...more }).map(
      ([name, value]) => `&${name}=${addressValue(value)}`,
    );
    const page = `../ladderPrice/MobileQuantityChange.ashx?__msgId=${kind}&from=${from}`;
    const url = window.getvirurl(page + values.join(''));
    const isCurrent: IsCurrent = (line) => number >= (this.first.get(lineNumber(line)) ?? 0);
    const use = (answer: PageDocument) => {
      const prices = answer && pricesIn<Prices>(answer);
      const card = cardNow();
      // Another quantity has a price of its own: it comes with the lines of a scan, or is asked for once more.
      const isRecounted = card && quantityOn(card) !== asked;
      if (!prices || !isCurrent(row) || isRecounted) return;
      const stands = (line: Cell) => question.isPriced && lineNumber(line) === lineNumber(row);
      takeIntoForm(() => this.take(prices, (line) => isCurrent(line) && !stands(line), card));
    };
    // The steps of a quantity may follow each other quickly, and each has its price.
    const send = () => postWithoutAsking(url, window.getParams(), { loadingAnim: 0, unguarded: true });
    let times = 0;
    const ask = () => {
      const isLast = ++times > 1;
      return this.ask(send(), use, row).catch((failure) => {
        if (!isLast) throw failure;
        console.warn(failure);
      });
    };
    void completeChange(`price of ${row}`, ask);
  }

  /** What was asked about a line before doesn't count any more. */
  overrule(row: Cell): void {
    this.first.set(lineNumber(row), this.asked + 1);
  }

  /** Somebody has typed a price: it stands, whatever the server says of what was counted or chosen before. */
  noteTyped(row: Cell): void {
    this.overrule(row);
    this.typed.set(lineNumber(row), lastAct());
  }

  /** The prices of an answer, but for lines whose price was typed since the act from which it follows. */
  withoutTyped<Line extends { Id: Cell }>(lines: readonly Line[]): Line[] {
    return lines.filter(({ Id }) => !(this.typed.get(lineNumber(Id))! >= causedBy()));
  }
}
