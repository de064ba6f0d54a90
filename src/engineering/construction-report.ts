/**
 * The page on which the work on a construction is reported: who worked, with which materials, and with which machines.
 * All three lists are shown at once.
 */
import { type DetailList, registerList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { addField, CardBuilder, type CardForm } from '@/editor/card-builder';
import {
  type CardListStyle,
  type CardStyles,
  cardStyles,
  generalCards,
  linesNamed,
  scriptedCards,
} from '@/editor/card-lists';
import { EditorPage } from '@/editor/editor-page';
import { type FormPlace, isNamed } from '@/editor/form-place';
import type { Cell, Field, Group, ListView } from '@/shell/page-document';

const INDEX = '@indexcol';

/** Workers and machines are numbered: they have fields alone, of which the first is their number. */
const isNumbered = ({ headers, showmaps = [] }: ListView) => headers[showmaps[0] ?? -1]?.dbname === INDEX;

class ReportCards extends CardBuilder {
  constructor(list: ListView, form: CardForm) {
    super(list, form);
    if (isNumbered(list)) this.names = [];
    else this.quantities = [...this.quantities, 'Num'];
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

  readonly workers = registerList(this, { cards: 'detailListMX1', field: 'lvwDataMX1' });
  readonly machines = registerList(this, { cards: 'detailListMX2', field: 'lvwDataMX2' });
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
    // Cards have come, or gone.
    if (!field) for (const { cards } of [this.workers, this.machines]) cards.forEach(showNumber);
    super.sumvUpdate(field, position, row);
  }
}

function showNumber({ details: [cell] }: DetailCard, position: number): void {
  if (cell?.dbname === INDEX) cell.title = cell.text = `${cell.originaltitle ?? ''}${position + 1}`;
}
