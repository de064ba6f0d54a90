/** The cards of a package: its products and how many of each, or the packages in it by their names alone. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { CardBuilder, type CardForm } from '@/editor/card-builder';
import type { Cell, ListView } from '@/shell/page-document';
import { isKuinPackNumCanUpdate, isProductPack } from './settings';

/** Columns of quantities. A plan's has no unit behind it. */
const pieces = ['num1', 'Num1'];
const quantities = [...pieces, 'NumPlan'];

const readOnly = ['readonly', 'disedit', 'locked'];

function shownColumns({ headers, showmaps = [] }: ListView): number[] {
  if (isProductPack()) return showmaps.filter((place) => headers[place]?.dbname !== 'PackCode');
  const name = headers.findIndex(({ dbname }) => dbname === 'Title');
  return name < 0 ? showmaps : [name];
}

export class PackageCards extends CardBuilder {
  protected override readonly quantities = isKuinPackNumCanUpdate() ? quantities : [];
  protected override readonly needsUnit = false;

  constructor(list: ListView, form: CardForm) {
    const display = isKuinPackNumCanUpdate() ? 'editable' : 'readonly';
    const headers = list.headers.map((header) =>
      quantities.includes(header.dbname ?? '') ? { ...header, display } : header,
    );
    super({ ...list, headers, showmaps: shownColumns(list) }, { ...form, roundsOnce: true });
  }

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    const { dbname = '', display = '' } = field;
    if (dbname === 'PackCode' && readOnly.includes(display)) return void card.infos.pInfos.push(field);
    super.place(card, field, row, place);
    if (!pieces.includes(dbname)) return undefined;
    const { unit, unitname } = this.columns.unitOf(row);
    field.value = `${field.value ?? ''}${unit || unitname || ''}`;
    return undefined;
  }

  /** What no option names is shown as it is. */
  protected override showOption(field: CardField): void {
    const { value } = field;
    super.showOption(field);
    field.value ||= value;
  }
}
