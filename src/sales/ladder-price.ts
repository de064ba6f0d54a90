/** What a line costs at another quantity: the server knows the price of each step. */
import type { DetailCard } from '@/document/detail-rows';
import { completeChange } from '@/document/form-changes';
import { addressValue } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { inOrder } from '@/shell/latest';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

export interface LadderQuestion {
  /** The kind of line, and where it stands, as the server calls them. */
  kind: string;
  from: string;
  /** The number of the line. */
  row: Cell;
  /** The card that shows it, on forms with several lines. */
  card?: DetailCard;
  quantity: Cell;
}

/** The data of an answer are JSON text, which some pages write as a text once more. */
function pricesIn<Prices>({ body }: PageDocument): Prices | undefined {
  const data = parseJson(body?.message?.data);
  const record = (typeof data === 'string' ? parseJson(data) : data) as { response?: Prices } | undefined;
  return record?.response ?? undefined;
}

export class LadderPrices<Prices> {
  private readonly ask = inOrder();
  private asked = 0;
  /** How often the server had been asked when somebody typed a price, by lines. */
  private readonly typed = new Map<string, number>();

  constructor(private readonly take: (prices: Prices, question: LadderQuestion) => void) {}

  /** Asks for the price of a quantity. The form is saved with it, unless it can't be had. */
  request(question: LadderQuestion): void {
    const { kind, from, quantity } = question;
    const row = String(question.row ?? '');
    const number = ++this.asked;
    const values = `&from=${from}&rowId=${addressValue(row)}&quantity=${addressValue(quantity)}`;
    const url = window.getvirurl(`../ladderPrice/MobileQuantityChange.ashx?__msgId=${kind}${values}`);
    const use = (answer: PageDocument) => {
      const prices = answer && pricesIn<Prices>(answer);
      if (prices && number > (this.typed.get(row) ?? 0)) this.take(prices, question);
    };
    // The steps of a quantity may follow each other quickly, and each has its price.
    const send = () => post(url, window.getParams(), { loadingAnim: 0, unguarded: true });
    void completeChange(`price of ${row}`, () => this.ask(send(), use, row).catch(console.warn));
  }

  /** Somebody has typed a price: it stands, whatever the server says of a quantity from before. */
  overrule(row: Cell): void {
    this.typed.set(String(row ?? ''), this.asked);
  }
}
