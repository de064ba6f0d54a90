/**
 * The page on which the work on a construction is reported: who worked, with which materials, and with which machines.
 * All three lists are shown at once.
 */
import { type DetailList, registerList } from '@/document/detail-list';
import { type CardField, type DetailCard, DetailLine } from '@/document/detail-rows';
import { optionOf } from '@/document/form-fields';
import { rowKey } from '@/document/row-key';
import { addField, CardBuilder, type CardForm } from '@/editor/card-builder';
import {
  type CardListStyle,
  type CardStyles,
  cardStyles,
  generalCards,
  linesNamed,
  scriptedCards,
} from '@/editor/card-lists';
import { type NewCells, readCellUpdates } from '@/editor/cell-updates';
import { addCards, createBuilder } from '@/editor/detail-cards';
import { EditorPage } from '@/editor/editor-page';
import { type FormPlace, isNamed } from '@/editor/form-place';
import type { Cell, ColumnHeader, Field, Group, ListView } from '@/shell/page-document';

const INDEX = '@indexcol';

/** Workers and machines are numbered: they have fields alone, of which the first is their number. */
const isNumbered = ({ headers, showmaps = [] }: ListView) => headers[showmaps[0] ?? -1]?.dbname === INDEX;

/** A bound next to nothing, written in full: else fields would take it for none. */
const written = (bound: ColumnHeader['min']) => (bound === 1e-7 ? '0.0000001' : bound);

class ReportCards extends CardBuilder {
  constructor(list: ListView, form: CardForm) {
    const headers = list.headers.map((column) => ({
      ...column,
      min: written(column.min),
      max: written(column.max),
    }));
    super({ ...list, headers }, form);
    if (isNumbered(list)) this.names = [];
    else {
      this.quantities = [...this.quantities, 'Num'];
      this.partQuantities = [...this.partQuantities, 'Num'];
      this.parentQuantities = [...this.parentQuantities, 'Num'];
    }
  }

  /** Fields are posted, so they hold the option itself; lines say its name. One that isn't known stays as it came. */
  protected override showOption(field: CardField): void {
    const option = optionOf(field.source, field.value);
    if (option) field.text = option.n;
    if (!isNumbered(this.list)) field.value = field.text;
  }

  protected override placeLine(card: DetailCard, field: CardField, row: Cell[]): void {
    if (isNumbered(this.list)) addField(card, field);
    else super.placeLine(card, field, row);
  }
}

const workers: CardListStyle = {
  ...scriptedCards,
  list: (page) => (page as ConstructionReport).workers,
  events: {
    deleteitem: 'deleteitem',
    listcallback: 'listYanShouMXCallback',
    inputtextend: 'inputtextendResult',
    selectcar: 'selectcar',
  },
};
const machines: CardListStyle = {
  ...scriptedCards,
  list: (page) => (page as ConstructionReport).machines,
  add: undefined,
};

const styles: CardStyles = {
  ...cardStyles,
  ConstructionReportMaterialList: generalCards,
  ConstructionReportLaborCost: workers,
  ConstructionMachinerysList: machines,
  ScanfButtonSB: machines,
};

const isMaterials = isNamed('ScanfButtonCL', 'ConstructionReportMaterialList');

export class ConstructionReport extends EditorPage {
  override cardStyles = styles;
  override CardBuilder = ReportCards;
  override isManyMX = true;
  override isHideEdit = true;
  readonly awaitedAmounts = ['UnitPrice'];
  readonly postsQuantities = true;

  readonly workers = registerList(this, { cards: 'detailListMX1', field: 'lvwDataMX1' });
  readonly machines = registerList(this, { cards: 'detailListMX2', field: 'lvwDataMX2' });
  /** What is being picked: nothing yet, materials or machines. */
  addProductType: '' | '1' | '2' = '';
  declare detailListMX1: DetailCard[];
  declare lvwDataMX1: Field;
  declare detailListMX2: DetailCard[];
  declare lvwDataMX2: Field;

  override get visibleLists() {
    return [this.details, this.workers, this.machines];
  }
  override linesIn(groups: Group[] = [], list: DetailList) {
    return linesNamed(this, groups, list);
  }
  override hasCards(place: FormPlace) {
    return isMaterials(place) || super.hasCards(place);
  }
  override sumvUpdate(field?: Field, position?: number, row?: number) {
    if (!field) this.numberCards();
    super.sumvUpdate(field, position, row);
  }
  /** Cards have come, or gone. */
  numberCards() {
    for (const { cards } of [this.workers, this.machines]) cards.forEach(showNumber);
  }
  override takeCells(script: string, adds: boolean) {
    for (const list of this.visibleLists) {
      const updates = readCellUpdates(script, list.field.dbname ?? '');
      if (!updates.size) continue;
      if (adds)
        addCards(
          this,
          list,
          [...updates.values()].map((cells) => newRow(list, cells)),
        );
      else updates.forEach((cells, place) => updateRow(this, list, place, cells));
    }
  }
}

const newRow = ({ list }: DetailList, cells: NewCells): Cell[] =>
  (list?.headers ?? []).map(({ dbname = '' }) => cells.get(dbname) ?? '');

/** New cells go into a row, and into the fields of its card that show them. Whatever else was entered there stays. */
function updateRow(page: ConstructionReport, details: DetailList, place: number, cells: NewCells): void {
  const { list, rows } = details;
  const row = rows[place];
  if (!list || !row) return;
  const line = new DetailLine(list.headers, row);
  cells.forEach((value, column) => line.set(column, value));
  const card = details.cards[details.position(rowKey(row))];
  const [made] = createBuilder(page, list).build([row], place);
  if (!card || !made) return;
  const shown = new Map(fieldsOn(made).map((field) => [field.dbname, field]));
  for (const field of fieldsOn(card).filter(({ dbname = '' }) => cells.has(dbname))) {
    const { value, text, source, links } = shown.get(field.dbname) ?? {};
    Object.assign(field, { value, text }, source && { source }, links && { links });
  }
}

const fieldsOn = ({ infos: { pName, pInfos, pNum }, details }: DetailCard): CardField[] => [
  pName,
  ...pInfos,
  pNum,
  ...details,
];

function showNumber({ details: [cell] }: DetailCard, position: number): void {
  if (cell?.dbname === INDEX) cell.title = cell.text = `${cell.originaltitle ?? ''}${position + 1}`;
}
