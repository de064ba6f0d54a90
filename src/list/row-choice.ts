/** The page on which several rows of a report are chosen for a field. The private script of the list makes the cards. */
import { toRaw } from 'vue';
import { cardCell, type ListCard } from '@/cards/card';
import { pickedRowStatus } from '@/cards/status-tags';
import { cellContent } from '@/document/cells';
import { valuesIn } from '@/fields/options';
import { type PickedRow, takenOf } from '@/fields/picker-answers';
import { answerOpener } from '@/frame/picker-answer';
import { ListPage } from './list-page';
import { listenForSearch } from './page-messages';
import { plainQuery } from './report-query';

/** What the field takes as the value of a row; rows without one are told apart by all that they hold. */
function keyOf(card: ListCard): string {
  const cell = cardCell(card, 'ID') ?? cardCell(card, 'codeProductID');
  return String(cellContent(cell).value || JSON.stringify(card.sourceData.row));
}

/** What the field held, as far as the list hasn't come to it. Names may have commas in them: they stay together. */
class EarlierChoice {
  constructor(
    private readonly values: string[] = [],
    private names: string[] = [],
  ) {}

  /** The list has come to a row: whether the field held it. */
  take(value: string, name: string): boolean {
    const { values, names } = this;
    const place = values.indexOf(value);
    if (place < 0) return false;
    if (names.length === values.length) names.splice(place, 1);
    else this.names = valuesIn(`,${names.join()},`.replace(`,${name},`, ',').slice(1, -1));
    values.splice(place, 1);
    return true;
  }

  get rows(): PickedRow[] {
    const [ID, title] = [{ dbname: 'ID' }, { dbname: 'title' }];
    return this.values.map((value, place) =>
      place || !this.names.length
        ? { cols: [ID], row: [value] }
        : { cols: [ID, title], row: [value, this.names.join()] },
    );
  }
}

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
  private earlier = new EarlierChoice();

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
    const names = valuesIn(document.defaultText);
    this.hadChoice = values.length > 0;
    this.earlier = new EarlierChoice(values, names.length ? names : [...values]);
    this.groupIndex = 0;
    super.pageReady(document);
  }

  async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    for (const card of this.list) {
      const [key, row] = [keyOf(card), toRaw(card.sourceData) as PickedRow];
      if (this.earlier.take(key, takenOf([row]).text)) this.chosen.set(key, row);
      card.checked = this.chosen.has(key);
    }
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

  /** Answers with the chosen rows in the order of the list, and then those that it doesn't show. */
  save(): void {
    const shown = this.list.filter(({ checked }) => checked);
    const keys = new Set(shown.map(keyOf));
    const others = [...this.chosen].filter(([key]) => !keys.has(key)).map(([, row]) => row);
    const cbList = [...shown.map(({ sourceData }) => toRaw(sourceData)), ...others, ...this.earlier.rows];
    const isCleared = this.hadChoice && !cbList.length;
    answerOpener(this.cbName, { cbModel: 'listMultiCb', cbList, ...(isCleared && { isCleared }) });
  }
}
