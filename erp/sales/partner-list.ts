/*
 * Describes partners, which are customers or suppliers, in two ways: as read-only style texts for
 * a form and as a searchable list page. The caller of the list supplies the title and the rows,
 * and may add tools and a link. Both parts work on the same `Partner` records and change nothing
 * in them.
 */
import type { Partner } from '../company/partners.ts';
import * as field from '../framework/fields.ts';
import { type List, listPage } from '../framework/list.ts';
import type { PageRequest } from '../framework/page.ts';

/** What is read of customers and suppliers alike. */
export const partnerTexts = ({ trade, address, keeper }: Partner) => [
  field.text('trade', '行业', trade),
  field.text('address', '地址', address, { uitype: 'bill.action.searchaddress({@address},3,0,0)' }),
  field.text('keeper', '负责人', keeper.name),
];

/** A list of customers or of suppliers. */
export const partnerList = (
  title: string,
  rows: (request: PageRequest) => Partner[],
  more: Pick<List<Partner>, 'tools' | 'link'> = {},
) =>
  listPage<Partner>({
    title,
    rows,
    // Initials may be missing and then count as an empty text. Of the contacts all names are
    // searched, while the columns show the first contact alone.
    search: ({ title, code, trade, initials = '', contacts }) => [
      title,
      code,
      trade,
      initials,
      ...contacts.map(({ name }) => name),
    ],
    columns: [
      { dbname: 'gysname', caption: '主题', value: ({ title }) => title },
      // The client shows it behind the name of a supplier.
      {
        dbname: 'keeper',
        ...(title === '客户' && { caption: '负责人' }),
        // The value is sent for every partner, but the caption just when the title is exactly
        // "客户": spreading false adds nothing. Another wording of that title would therefore drop
        // the caption.
        value: ({ keeper }) => keeper.name,
      },
      { dbname: 'gysbh', caption: '编号', value: ({ code }) => code },
      { dbname: 'trade', caption: '行业', value: ({ trade }) => trade },
      { dbname: 'lxr', caption: '联系人', value: ({ contacts }) => contacts[0]?.name ?? '' },
      { dbname: 'lxfs', caption: '联系电话', value: ({ contacts }) => contacts[0]?.phone ?? '' },
      { dbname: 'address', caption: '地址', value: ({ address }) => address },
      { dbname: 'state', caption: '状态', value: ({ status }) => status },
      { dbname: 'ord', value: ({ id }) => id },
    ],
    sort: ['gysbh', 'gysname'],
    ...more,
  });
