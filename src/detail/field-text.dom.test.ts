/*
 * Checks the text that fieldText makes of a field's value, some of it HTML. The page opened before
 * each test supplies what the text depends on besides the field: decimal places from the header,
 * the server's address for files and codes, and the session.
 */
import { beforeEach, expect, test } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { openFakePage } from '@/shell/fake-page';
import { fieldText, type ReadField } from './field-text';

beforeEach(() => {
  const header = { numberbit: 2, moneybit: 2, pricebit: { comm: 3, sale: 4 }, session: 's 1' };
  const url = 'http://erp/sysn/view/a.ashx?ord=1';
  openFakePage({ qvml: { header, body: {} }, url }, { hosturl: 'http://erp/app/sysa' });
  info.hosturl = 'http://erp/app/sysa';
  installDocumentHelpers();
  Bill.dot = pagePlaces();
});

/**
 * The kind of amount picks the places from the header: salesprice takes 4 and commtotal 3. A
 * numbit of 4 overrides the 3, while 0 leaves it.
 */
const money = (applytype: string, numbit = 0) => ({
  uitype: 'moneybox',
  typejson: JSON.stringify({ applytype, numbit }),
});
/**
 * The options are A=1, B=2 and C=3. Chosen names come in the order of the options, so 3,1 reads
 * A,C; an unknown 9 stays as it is.
 */
const choice = {
  uitype: 'selectbox',
  source: { options: ['A', 'B', 'C'].map((n, at) => ({ n, v: at + 1 })) },
};
/**
 * The text of an upload field names a file by its dbhwnd. The ending PNG makes a picture whatever
 * its case, and a name such as <b>.txt must come out escaped.
 */
const files = [
  { dbhwnd: 7, filename: '<b>.txt', filepath: '~/up/7.txt' },
  { dbhwnd: 8, filename: '8', filepath: '~/sysa/up/8.PNG' },
];

test.each<[field: ReadField, text: string, shown: string]>([
  [{ uitype: 'moneybox' }, '1234567.891', '1,234,567.89'],
  [{ uitype: 'moneybox' }, '-1234.5', '-1,234.50'],
  [{ uitype: 'fmoneybox' }, '1234567.891', '1234567.89'],
  [{ uitype: 'numberbox' }, '12,345.00', '12,345.00'],
  [{ uitype: 'numberbox', dbname: 'x!B__SysCusmf_1' }, '1.5', '1.5'],
  [{ uitype: 'intbox' }, '-3.7', '-3'],
  [money('salesprice'), '1', '1.0000'],
  [money('commtotal'), '1', '1.000'],
  [money('commtotal', 4), '1', '1.0000'],
  [choice, '3,1', 'A,C'],
  [choice, '0', ''],
  [choice, '9', '9'],
  [{ uitype: 'linkbox' }, '0', ''],
  [{ uitype: 'linkbox', links: [{ title: 'a' }, { title: 'b' }] }, '1,2', 'a,b'],
  [{ uitype: 'datebox', dateui: 'dateminute' }, '2024-05-01 13:45:10', '2024-05-01 13:45'],
  [{ uitype: 'datebox' }, '2024-05-01 13:45:10', '2024-05-01'],
  [{ unit: 'kg', fronttext: '约' }, '12.00', '约 12.00 kg'],
  [{ remark: 'callbox=t1' }, '110', '110'],
  [{ uitype: 'uploadbox', files }, '8', '<img src="http://erp/app/sysa/up/8.PNG">'],
  [{ uitype: 'uploadbox', files }, '7', '<a url="http://erp/app/up/7.txt">&#60;b&#62;.txt</a>'],
])('%j shows %j as %j', (field, text, shown) => {
  expect(fieldText({ ...field, text })).toBe(shown);
});

test('a unit names cells of its row', () => {
  const place = { row: ['箱', null], index: { unit: 0, other: 1 } };
  // Case doesn't matter in the name of a column. A null cell adds nothing, and without a row the
  // name itself disappears.
  expect(fieldText({ unit: '{@Unit}' }, 5, place)).toBe('5 箱');
  expect(fieldText({ unit: '@unit@other' }, 5, place)).toBe('5 箱');
  expect(fieldText({ unit: '@unit' }, 5)).toBe('5');
});

test('composite fields hold the texts of those inside', () => {
  const children: ReadField[] = [
    { dbname: 'a', uitype: 'numberbox', value: 2 },
    { dbname: 'b', uitype: 'progressbar', value: '0.35' },
    { dbname: 'c', value: '&nbsp;x' },
  ];
  // Child c isn't named in the format, yet its text follows at the end.
  const text = fieldText({ uitype: 'htmlfield', formathtml: '&nbsp;<i>@a</i>@b', children });
  expect(text).toMatch(/^<i>2\.00<\/i><span.*width:35%.*35%<\/span><\/span>x$/);
});

test('a code is a picture of the server, with the session where the page draws it', () => {
  const left = { ui: null, generatelabel: null } as object;
  // The value is encoded for the address in src but escaped as HTML in the value attribute; a null
  // label is sent empty.
  const field = { uitype: 'barcodebox', value: 'A&"1', codetype: 'c128', ...left };
  expect(fieldText(field)).toContain(
    'src="http://erp/sysn/view/a.ashx?__msgid=sys.fields.getbarcodeimage&#38;',
  );
  expect(fieldText(field)).toContain('code=A%26%221&#38;generatelabel=&#38;__sys_mobile_session=s%201"');
  expect(fieldText(field)).toContain('value="A&#38;&#34;1"');
  expect(fieldText({ ...field, codetype: 'qrcode' })).toContain('http://erp/app/sysa/code2/view.asp?sn=view');
});
