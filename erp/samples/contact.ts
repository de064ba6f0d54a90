import type { Field } from '../../src/shell/page-document.ts';
import { field, hidden, mobile, text } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

/** Fields that take their value from the phone, from a scan or from another page. */
export const contact = (saved: Saved): Field[] => [
  text('address', '地址', saved.value('address')),
  hidden('Latitude', saved.value('Latitude')),
  hidden('Longitude', saved.value('Longitude')),
  text('Receiver', '收货人', saved.value('Receiver')),
  mobile('Mobile', '联系电话', saved.value('Mobile')),
  text('person', '姓名', saved.value('person')),
  text('pym', '拼音码', saved.value('pym')),
  text('express', '快递单号', saved.value('express'), {
    unit: '<a onclick="getIntoExpressOrderScanfPage()">扫描</a>',
  }),
  text('xlh', '序列号', saved.value('xlh'), {
    autocomplete: { barico: 1, barevent: { callback: 'url:SerialNumbers.ashx' } },
  }),
  field('textbox', 'CaigouTitle', '采购主题', '查看本单', {
    canjump: 1,
    jumpurl: '/../sysn/view/samples/FieldsRead.ashx',
  } as Partial<Field>),
];
