import type { Field } from '../../src/shell/page-document.ts';
import { composite, date, field, number, select, text } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

const units = ['天', '星期'].map((n, v) => ({ n, v: v + 1 }));

export const composites = (saved: Saved): Field[] => {
  const value = (dbname: string, first = '') => saved.value(dbname, first);
  const isMultiple = value('IsMultiplePeriods', '0');
  const isOneDay = isMultiple === '0';
  return [
    composite('period', '交付周期', [
      number('periodNumber', '', value('periodNumber', '3')),
      select('periodUnit', '', value('periodUnit', '1'), units),
    ]),
    composite('receiver', '收货信息', [
      text('receiverName', '收货人', value('receiverName', '王芳'), { notnull: 1 }),
      date('receivedOn', '收货日期', value('receivedOn')),
    ]),
    composite(
      'IsMultiplePeriods_Html',
      '费用日期',
      [
        date('FeeDate', '', value('FeeDate', isOneDay ? '2024-06-07' : ''), {
          display: isOneDay ? 'editable' : 'readonly',
          notnull: isOneDay,
        }),
      ],
      { notnull: isOneDay },
    ),
    field('checkbox', 'IsMultiplePeriods', '多个期间', isMultiple, {
      defvalue: isMultiple,
      source: { options: [{ n: '费用属于多个期间', v: 1 }] },
    }),
    composite('note', '说明', [], {
      formathtml:
        '<b>请在月底前提交。</b>超出预算的部分由部门经理确认。<img src="/erp/pictures/bolt.svg" width="40">',
    }),
    composite('orders', '相关单据', [], {
      formathtml: '<span url="../store/caigou/caigoulist.ashx">采购单</span>',
    }),
    composite('MobileDrawingImages', '图纸', [], {
      formathtml: JSON.stringify([
        { ImageSrc: '/erp/pictures/bolt.svg', Title: '螺栓 M8.PNG', canpreview: 1, candownload: 0 },
        { ImageSrc: '/erp/pictures/motor.svg', Title: '电机总成装配图（第三版，含接线说明）.dwg' },
      ]),
    }),
    text('spare', '备用信息', value('spare'), { visible: false, nshow: false }),
    field('htmlfield', 'setmore', '', '', { formathtml: '<div ismore="0"></div>' }),
  ];
};

export const english = {
  备用信息: 'Further details',
  交付周期: 'Time of delivery',
  多个期间: 'Several periods',
  星期: 'weeks',
  费用属于多个期间: 'The cost belongs to several periods',
  相关单据: 'Documents',
};
