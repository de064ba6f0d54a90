/** The tools that a report or a task needs. */
import { bareText, lineRules } from '@/cards/caption-rules';
import type { ListCard } from '@/cards/card';
import type { Step, Which } from '@/cards/card-rules';
import { line, photo, title, withZero } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { optionOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import type { ColumnHeader } from '@/shell/page-document';

/** All of them are needed until the user says otherwise. */
const ticked: Step = ({ card }) => {
  card.checked = true;
};

const columnOf = ({ sourceData }: ListCard, name: string) =>
  (sourceData.cols as ColumnHeader[]).find(({ dbname }) => dbname === name);

/** The quantity is entered on the card. Some lists say how many there are. */
const quantity: Step = ({ card, item: { text }, cell }) => {
  const column = columnOf(card, 'NeedNum');
  const value = text as string;
  const max = column?.dynattributes ? (cell('TotalNum') as string) : undefined;
  card.infos = [{ ...column, max, ...card.infos?.[0], value, text: value }];
  return true;
};

const unit: Step = ({ card, item: { text } }) => {
  const option = optionOf(columnOf(card, 'Unit')?.source, text);
  card.infos = [{ ...card.infos?.[0], unit: text as string, unitname: option?.n ?? '' }];
  return true;
};

/** Translated captions have their words in letters of any case. */
const captioned = (...words: string[]): Which => ({
  when: ({ item }) => words.some((word) => titleHolds(item.caption, word)),
});

listScript({
  cards: [
    [{ at: 0 }, ticked],
    [{}, withZero],
    [{ caption: '头像' }, photo],
    [captioned('Subject', '名称', '申请人'), bareText, title],
    [captioned('定额数量'), quantity],
    [captioned('单位'), unit],
    ...lineRules,
    [{}, line],
  ],
});
