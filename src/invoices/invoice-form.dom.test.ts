import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { listOf, openList } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import { store, stored } from '@/shell/native';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { invoiceForm } from './invoice-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

function open(capture?: string) {
  const toast = vi.fn();
  const fields = [
    { dbname: 'fromDeviceType' },
    { dbname: 'No', value: 'a', callback: [{ procname: 'NoChange' }] },
  ];
  const page = openEditor(
    { title: '发票添加', groups: [{ dbname: 'g', fields }] },
    {
      script() {
        if (capture) store('ticketFromType', capture);
        ui.toast = toast;
        privateScript(invoiceForm());
      },
    },
  );
  return { page, toast, values: () => page.bill.groups![0]!.fields.map(({ value }) => value) };
}

const next = (value: string) => ({
  header: {},
  body: {
    callback: {
      newbill: {
        groups: [{ dbname: 'g', fields: [{ dbname: 'fromDeviceType' }, { dbname: 'No', value }] }],
      },
    },
  },
});

test.each([
  ['scan0', '0', 1],
  ['scan1', '1', 1],
  ['unscan', '2', 0],
  [undefined, '2', 0],
])('an invoice that came as %s is posted so, and only noticed once', (capture, value, notices) => {
  const { toast, values } = open(capture);
  expect([values()[0], toast.mock.calls.length]).toEqual([value, notices]);
  if (notices) expect(stored('ticketFromType')).toBe('unscan');
});

test('what the server brings goes into the form: the next invoice, and what follows from an entry', async () => {
  const { page, values } = open('scan0');
  window.dealSavePageData!(next('b'));
  expect(values()).toEqual(['2', 'b']);
  window.dealSavePageData!({ header: {}, body: { callback: { scripttext: 'x' } } });

  vi.mocked(post).mockResolvedValueOnce(next('c'));
  page.updateProduct(page.bill.groups![0]!.fields[0]);
  expect(post).not.toHaveBeenCalled();
  page.updateProduct({ dbname: 'No', callback: [{ procname: 'NoChange' }] });
  await flushPromises();
  expect(values()[1]).toBe('c');
  expect(lastRequest()).toMatchObject({
    model: 'Bill',
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'NoChange',
  });
});

test('server scripts put a hint below a field, ask for the next picture, and tell of folders', async () => {
  open();
  await import('./scripts/view/finace/pages/mobilephone/notefolder/folderadd');
  const send = (app.sendMessage = vi.fn());
  runServerScript(
    'SVR_ShowRightBottomInfo("No","twice");dealType("1");updateFolder("ListFolder",[{"n":"a","v":1}]);updateFolder("x",[])',
  );
  expect(send.mock.calls).toEqual([
    ['No', 'twice'],
    ['dealDialogMessage', '1'],
    ['ListFolder', [{ n: 'a', v: 1 }]],
  ]);
});

test('folders are lines to edit, and to delete where their row allows it', async () => {
  await import('./scripts/view/finace/pages/mobilephone/notefolder/folderlist');
  const columns = [{ dbname: 'id' }, { dbname: 'deletebtn' }, { dbname: 'name', title: '发票夹名称' }];
  const rows = [
    [7, 1, 'a'],
    [8, 0, null],
  ];
  const { page } = openList(Promise.resolve(listOf(rows, columns)));
  await flushPromises();
  const server = '/SYSN/uview/finace/Pages/MobilePhone/NoteFolder/';
  expect(page.list.map(({ fields }) => fields)).toEqual([
    [
      {
        caption: '发票夹名称',
        text: 'a',
        editurl: `${server}FolderAdd.ashx?fromId=7`,
        deleteurl: `${server}FolderList.ashx?fromId=7&__msgid=DeleteFolder`,
      },
    ],
    [{ caption: '发票夹名称', text: '', editurl: `${server}FolderAdd.ashx?fromId=8`, deleteurl: '' }],
  ]);
});
