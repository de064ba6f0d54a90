import { reactive } from 'vue';
import { beforeEach, expect, it, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { CallbackRecord, DocumentHeader, Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { applicationHelpers, loanHelpers } from './form-helpers';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const field = (id: string, value: Field['value'], more: Field = {}): Field => ({
  id,
  value,
  text: value,
  visible: true,
  ...more,
});

function open(topbarTitle: string, groups: Group[], version = 'net') {
  const bill = { ui: { title: topbarTitle }, groups };
  openFakePage({ qvml: { header: { version }, body: { bill } }, url: 'http://erp/sysa/loan.asp' });
  installDocumentHelpers();
  window.newApp = reactive({ bill: windowDocument()!.body.bill, topbar: { topbarTitle } }) as PageRoot;
}

const groups = () => window.newApp!.bill!.groups!;

async function change(
  helpers: Partial<BillMembers>,
  callback: CallbackRecord,
  header: DocumentHeader = {},
): Promise<void> {
  Object.assign(Bill, helpers);
  vi.mocked(post).mockResolvedValueOnce({ header, body: { callback } } as PageDocument);
  Bill.doFieldCallBack('Change');
  await new Promise((resolve) => setTimeout(resolve));
}

beforeEach(() => void vi.mocked(post).mockReset());

const fields = () => [field('a', '1', { defvalue: 1 }), field('b', '2'), field('c', '3'), field('d', '4')];
const layouts = [
  {
    visible: true,
    fields: [
      {
        id: 'a',
        newattributes: [
          { n: 'value', v: '12.5' },
          { n: 'display', v: 'readonly' },
          { n: 'sum', v: 9 },
        ],
      },
      { id: 'b', updated: true, nshow: false },
      { id: 'c', nshow: false },
      { id: 'd', deleted: true },
    ],
  },
];

it.each([
  [
    'an application',
    applicationHelpers,
    { value: '12.5', text: '12.5', defvalue: 1, display: 'readonly', sum: 9 },
  ],
  ['a loan', loanHelpers, { value: 9, text: '12.5', defvalue: '12.5', display: 'readonly' }],
])('%s takes all attributes of a change, and nothing but its layout', async (_, helpers, first) => {
  open('费用申请添加', [{ dbname: 'base', fields: fields() }]);
  await change(helpers, { layouts, newbill: { groups: [{ fields: [field('b', 'renewed')] }] } });
  const [a, b, c, ...others] = groups()[0]!.fields;
  expect(a).toEqual({ id: 'a', visible: true, ...first });
  expect([b, c, others]).toEqual([field('b', '2'), field('c', '3', { visible: false }), []]);
});

it('the handling of a repair takes the fields that the server made anew, and its commands', async () => {
  open('维修单处理', [
    { dbname: 'gone', fields: [] },
    { dbname: 'base', fields: fields() },
  ]);
  // The server may leave a title in Chinese.
  window.loadInternationalWord = () => 'Repair order';
  const message = 'BillRefreshCmd:deleteGroups::gone';
  const newbill = { groups: [{ fields: [field('b', 'renewed')] }] };
  await change(applicationHelpers, { layouts, newbill }, { message });
  expect(groups().map(({ fields }) => fields.map(({ value }) => value))).toEqual([
    ['1', 'renewed', '3', '4'],
  ]);
});

it('a loan posts its fields by their ids, as they are held', () => {
  open('借款添加', [
    { dbname: 'base', fields: [field('allmoney', 12, { dbname: 'x', nshow: true, visible: false })] },
    {
      dbname: 'more',
      fields: [field('intro', '', { text: '备用' }), field('list', 'a', { children: [{}] })],
    },
  ]);
  Object.assign(Bill, loanHelpers);
  const values = Bill.NetVerGetBillCBParams();
  expect([...values.keys()]).toEqual(['allmoney', 'intro', 'list', '__uilayout', '__billuiinfo']);
  expect([values.get('allmoney'), values.get('intro'), values.get('list')]).toEqual([12, '备用', 'a']);
  expect(values.get('__uilayout')).toContain('1,1,1,0');
});

it('a loan of an older server page asks nothing', async () => {
  open('借款添加', [], '');
  await change(loanHelpers, {});
  expect(post).not.toHaveBeenCalled();
});
