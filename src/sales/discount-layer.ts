/** Makes the fields for the discount on a contract, which open above its bottom bar: an amount off, or a rate. */
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

declare global {
  interface Window {
    /** The most that may be taken off; the server may say so. */
    KDsumv?: number | string;
  }
}

const MOST = 99999999;

const shared: Field = { display: 'editable', visible: true, nshow: true };
const hidden: Field = { display: 'hidden', visible: false, nshow: false };

const onChange = (procname: string): Field => ({
  callback: [{ eventtype: 'change', procname, posttype: 'mainfields' }],
});

function entry(dbname: string, start: number, places: number | undefined, more: Field): Field {
  const value = Bill.FormatNumber(start, places ?? 2);
  const event = onChange(`client:HandleFieldFormul("${dbname}",${places ?? 2})`);
  return { dbname, value, defvalue: value, numbit: places, ...event, ...more };
}

/** The kind, the amount and the rate, in this order. */
export function discountLayer(): Field {
  const { moneybit, discountbit } = windowDocument()?.header ?? {};
  const most = Number(window.KDsumv);
  return {
    ...shared,
    uitype: 'htmlfield',
    type: 'htmlfield',
    dbname: 'yhdiv',
    title: '',
    children: [
      {
        ...shared,
        dbname: 'c_yhtype',
        uitype: 'radioboxs',
        dbtype: 'none',
        value: '0',
        defvalue: '0',
        source: {
          type: 'options',
          structtype: 'default',
          title: '',
          options: [
            { v: 0, n: t('金额') },
            { v: 1, n: t('折扣') },
          ],
        },
        ...onChange('client:HandleSaleWay()'),
      },
      entry('c_yhmoney', 0, moneybit, {
        ...shared,
        uitype: 'moneybox',
        dbtype: 'money',
        max: most > 0 ? most : MOST,
      }),
      entry('c_zk', 1, discountbit, {
        ...hidden,
        uitype: 'discntbitbox',
        dbtype: 'none',
        min: 0,
        max: 1,
      }),
    ],
  };
}
