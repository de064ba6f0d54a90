import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { question } from '@/frame/fake-bill';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { AddressPicker } from './address-picker';
import { startAddresses } from './detail';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const address = 'http://erp/sysn/view/List.ashx?chooseId=12&cbName=linkEvent_7';

const documentWith = (names: string[], rows: Cell[][]) => ({
  header: { version: 'net' },
  body: {
    model: 'bill',
    action: 'init',
    bill: {
      caption: '收货地址选择',
      groups: [
        {
          fields: [
            {
              dbname: 'addresslist',
              listview: {
                headers: names.map((dbname) => ({ dbname })),
                rows,
                ui: { mobileaddlinkkey: 'id' },
              },
            },
          ],
        },
        // Only the list of addresses tells which row is meant.
        { fields: [{ dbname: 'other', listview: { headers: [{ dbname: 'id' }], rows: [[98], [99]] } }] },
      ],
    },
  },
  url: address,
});

const names = ['id', 'Receiver', 'IsTelDefault'];
const [first, second]: Cell[][] = [
  [11, 'A', '0'],
  ['12', 'B', 0],
];

function open(qvml = documentWith(names, [first!, second!])) {
  openFakePage({ qvml, url: address }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  startAddresses(new AddressPicker());
  return window.newApp as unknown as AddressPicker;
}

beforeEach(() => posted.mockReset().mockResolvedValue({ header: {}, body: {} }));

test('the address of the form is marked; without ids, the rows are counted', () => {
  expect(open().detailList).toMatchObject([
    { id: 11, receiver: 'A', isTelDefault: '0', ischoose: false },
    { id: '12', receiver: 'B', isTelDefault: 0, ischoose: true },
  ]);
  expect(open(documentWith(['zip'], [['1'], ['2']])).detailList.map(({ id }) => id)).toEqual([1, 2]);
});

test('the server is told which address is edited or deleted, also when the list has changed since', async () => {
  const page = open();
  await page.toEdit(1);
  expect(lastRequest().values).toMatchObject({ __selectlistid: '12', __listrowindex: 1, Receiver: 'B' });

  page.deletePd(1);
  page.pageReady(documentWith(names, [second!]));
  posted.mockResolvedValueOnce(question('?', 's'));
  ui.confirm = vi.fn().mockResolvedValue('confirm');
  await page.agree();
  expect(lastRequest().values).toMatchObject({
    listviewid: 'addresslist',
    keyfieldvalue: '12',
    currrowdata: JSON.stringify({ id: '12', Receiver: 'B', IsTelDefault: 0 }),
    sysbreakscriptitem_s: '1',
  });
});

test('a swipe of more than 50 px uncovers the buttons of an address', async () => {
  Element.prototype.setPointerCapture = () => {};
  const page = open();
  await nextTick();
  const front = document.querySelector('.swipe-front')!;
  const swipe = (distance: number) => {
    for (const [type, clientX] of [
      ['down', 200],
      ['move', 200 - distance],
      ['up', 200 - distance],
    ] as const)
      front.dispatchEvent(new MouseEvent(`pointer${type}`, { clientX }));
    return page.openCard?.id;
  };
  expect([swipe(50), swipe(51)]).toEqual([undefined, 11]);
});

test('the form learns that its address was edited, and hears nothing of others', () => {
  const page = open();
  const send = vi.spyOn(app, 'sendMessage');
  page.pageReady(documentWith(names, [[11, 'C', '0'], second!]));
  expect(send).not.toHaveBeenCalled();
  const edited: Cell[] = ['12', 'C', 0];
  page.pageReady(documentWith(names, [first!, edited]));
  const answer = { cbModel: 'address', rows: edited, receiver: 'C' };
  expect(send.mock.calls).toEqual([['linkEvent_7', expect.objectContaining(answer)]]);
});

// The page takes no more taps after this.
test('a chosen address goes to the field that asks, with its row', () => {
  const page = open();
  const send = vi.spyOn(app, 'sendMessage');
  page.liClick(page.detailList[0]!);
  // The list with an edited address may come only now.
  page.pageReady(documentWith(names, [first!, ['12', 'C', 0]]));
  const answer = { cbModel: 'address', rows: first, receiver: 'A' };
  expect(send.mock.calls).toEqual([['linkEvent_7', expect.objectContaining(answer)]]);
});
