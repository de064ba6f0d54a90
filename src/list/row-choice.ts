/** The page on which several rows of a report are chosen for a field. The private script of the list makes the cards. */
import { toRaw } from 'vue';
import { cardCell, type ListCard } from '@/cards/card';
import { pickedRowStatus } from '@/cards/status-tags';
import { cellContent } from '@/document/cells';
import { valuesIn } from '@/fields/options';
import type { PickedRow } from '@/fields/picker-answers';
import { answerOpener } from '@/frame/picker-answer';
import { ListPage } from './list-page';
import { listenForSearch } from './page-messages';
import { plainQuery } from './report-query';

/** What the field takes as the value of a row; rows without one are told apart by all that they hold. */
function keyOf(card: ListCard): string {
  const cell = cardCell(card, 'ID') ?? cardCell(card, 'codeProductID');
  return String(cellContent(cell).value || JSON.stringify(card.sourceData.row));
}

/** A row of which only this is known: it was chosen earlier, and the list hasn't come to it. */
const earlierRow = (value: string, text = value): PickedRow => ({
  cols: [{ dbname: 'ID' }, { dbname: 'title' }],
  row: [value, text],
});

export class RowChoice extends ListPage {
  queryProfile = plainQuery;
  cardRules = undefined;
  showListCheck = true;
  hidesButtons = true;
  takesCodes = false;
  /** The chosen rows by their keys, also those that a search has left out. */
  chosen = new Map<string, PickedRow>();
  /** The field has a choice already. */
  private hadChoice = false;
  /** The keys of that choice, if the field has a text for it, too. */
  private namedKeys?: string[];

  get isSort(): boolean {
    return false;
  }
  get tabs(): ListPage['tabs'] {
    return [];
  }

  listen(): void {
    listenForSearch(this);
  }

  pageReady(document: ListPage['qvml']): void {
    const values = valuesIn(document.defaultVal);
    const texts = valuesIn(document.defaultText);
    // Names may hold commas, too.
    const names = values.length === 1 && texts.length ? [texts.join()] : texts;
    const named = names.length === values.length ? names : values;
    this.chosen = new Map(values.map((value, place) => [value, earlierRow(value, named[place])]));
    this.hadChoice = this.chosen.size > 0;
    this.namedKeys = texts.length ? [...this.chosen.keys()] : undefined;
    this.groupIndex = 0;
    super.pageReady(document);
  }

  async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    for (const card of this.list) card.checked = this.chosen.has(keyOf(card));
  }

  testStatus(status: string): string {
    return pickedRowStatus(status);
  }

  liClick(card: ListCard): void {
    this.checkClick(card);
  }

  checkClick(card: ListCard): void {
    super.checkClick(card);
    if (card.checked) this.chosen.set(keyOf(card), toRaw(card.sourceData) as PickedRow);
    else this.chosen.delete(keyOf(card));
  }

  /** The choice is the one that the field has a text for. */
  private get isNamed(): boolean {
    const { namedKeys, chosen } = this;
    return namedKeys?.length === chosen.size && namedKeys.every((key) => chosen.has(key));
  }

  /**
   * Answers with the chosen rows in the order of the list, and then those that it doesn't show. The same choice as before
   * changes nothing: the text of the field may say more of it than is known here.
   */
  save(): void {
    const shown = this.list.filter(({ checked }) => checked);
    const keys = new Set(shown.map(keyOf));
    const others = [...this.chosen].filter(([key]) => !keys.has(key)).map(([, row]) => row);
    const rows = [...shown.map(({ sourceData }) => toRaw(sourceData)), ...others];
    const cbList = this.isNamed ? [] : rows;
    const isCleared = this.hadChoice && !rows.length;
    answerOpener(this.cbName, { cbModel: 'listMultiCb', cbList, ...(isCleared && { isCleared }) });
  }
}
