/** The lists of vehicles and of the applications for them: their cards, and the choice of a vehicle for a form. */
import { wrappedStatus } from '@/cards/caption-rules';
import type { CardRule, Step } from '@/cards/card-rules';
import { hidden, line, plainButtons, plainLine, textIn, title, withZero } from '@/cards/card-steps';
import { cardsByColumns } from '@/cards/column-cards';
import type { ListScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { fixedDecimals } from '@/document/numbers';
import { answerOpener } from '@/frame/picker-answer';
import type { ListPage } from '@/list/list-page';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { captionHolds } from './captions';

/** Who has applied, and for what: that stands in a column which the header names. */
const applicant: Step = ({ item, column, cell }) => {
  const subject = textOf(cell(column?.remark?.replace('@', '') ?? ''));
  item.text = `${textIn(item)}${t('提交了')}${subject}`;
};

/** Captions and texts in one cell, as "车牌号,苏E6K218;车型,轿车;". */
const manyLines: Step = ({ card, item }) => {
  const entries = textIn(item).split(';').filter(Boolean);
  for (const [caption, text = ''] of entries.map((entry) => entry.split(','))) {
    card.fields.push({ caption, text });
  }
  return true;
};

/** A share as a percentage. Only the first tab shows one that has begun. */
const progress: Step = ({ page, item }) => {
  const share = textIn(item);
  if (share && page.groupIndex) return true;
  const places = Number(page.qvml?.header?.ratebit) || 0;
  item.text = `${fixedDecimals(Number(share) * 100, places)}%`;
  return undefined;
};

const rules: CardRule[] = [
  [{}, withZero],
  [{ caption: '添加人员' }, applicant, title],
  [{ caption: '申请类型' }, hidden],
  [{ caption: '使用人员' }, plainLine],
  [{ when: captionHolds('汽车信息') }, manyLines],
  [{ when: captionHolds('状态') }, wrappedStatus],
  [{ caption: 'extBtn' }, plainButtons],
  [{ when: ({ item }) => textIn(item).includes('</') }, line],
  [{ named: '生产进度' }, progress],
  [{}, plainLine],
];

export const vehicleCards = cardsByColumns(rules);

/** Hands a vehicle to the form that has opened the list. Servers call this behind the button of its row. */
function selectCarBack(vehicle: object | string = {}): void {
  const record = typeof vehicle === 'string' ? parseJson<object>(vehicle) : vehicle;
  answerOpener((window.newApp as ListPage).cbName, { ...record, cbModel: 'checkCarCb' });
}

export const vehicleChoice: ListScript<ListPage> = { cards: vehicleCards, commands: { selectCarBack } };
