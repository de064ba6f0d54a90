/** The cards of the inspections of one product. */
import type { CardField, DetailCard } from '@/document/detail-rows';
import { isEmpty } from '@/document/values';
import { CardBuilder } from '@/editor/card-builder';
import { t } from '@/shell/language';

const titles: Record<string, string | undefined> = {
  order1: '产品编号',
  type1: '产品型号',
  PriceIncludeTax: '含税折后单价',
};

export class ProductCards extends CardBuilder {
  protected override place({ infos, details }: DetailCard, field: CardField): void {
    const { dbname = '', display = '' } = field;
    if (titles[dbname]) field.title = t(titles[dbname]);
    if (display === 'readonly') infos.pInfos.push(field);
    if (!['editable', 'disedit'].includes(display)) return;
    // Serial numbers are put together on a page of their own.
    if (dbname === 'xlh' && display === 'disedit') Object.assign(field, { uitype: 'linkboxdata', text: '' });
    details.push(field);
  }
}

const valueOf = ({ details }: DetailCard, name: string) =>
  details.find(({ dbname }) => dbname === name)?.value;

/** What becomes of goods that failed, and why they did, is only asked of those. */
export function isAsked(card: DetailCard, { dbname = '' }: CardField): boolean {
  if (dbname !== 'SpResult' && dbname !== 'FailOpinion') return true;
  const result = valueOf(card, 'Result');
  return !isEmpty(result) && String(result) !== '1';
}

/** How much was looked at; no number while that is being typed. */
export const inspectedOn = (card: DetailCard): number => parseFloat(String(valueOf(card, 'NumQC') ?? ''));
