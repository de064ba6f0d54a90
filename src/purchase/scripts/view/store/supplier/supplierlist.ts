/** The list of suppliers. */
import type { Step } from '@/cards/card-rules';
import { line, title, withoutMarkup } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';

/** Who has entered the supplier stands behind its name. */
const titleWithSubmitter: Step = ({ card, item }) =>
  card.headers.push(item, { text: textOf(card.sourceData.row[1] || '') }) > 0;

/** Fields with such a name are called when they are tapped. */
const phone: Step = ({ item, column }) => void (item.text && (item.dbname = column?.dbname));

const url = 'supplierlist.ashx';

listScript({
  cards: [
    [{ column: 0, url }, withoutMarkup, titleWithSubmitter],
    [{ column: 0 }, withoutMarkup, title],
    [{ column: 5, url }, phone],
    [{}, line],
  ],
});
