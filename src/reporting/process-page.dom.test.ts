import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import type { CallbackRecord, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { languageText, openFakePage } from '@/shell/fake-page';
import { ProcessReport } from './process-page';
import { isNewReport } from './process-plans';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const answer = (callback: CallbackRecord): PageDocument => ({ header: {}, body: { callback } });

const url = 'http://erp/a/ProcessReport_Mobile.ashx?x=1';
const columns = { title: {}, OriSeralNumber: {}, text: { display: 'editable' } };
const open = () =>
  openEditor(
    {
      caption: '工序汇报',
      groups: [
        {
          fields: [
            { dbname: 'box', children: [{ dbname: 'CATEID', value: 1 }] },
            { dbname: 'taskId', value: 8 },
            { dbname: 'wfpaid', defvalue: 9 },
          ],
        },
        detailGroup(
          columns,
          [
            ['a', '', ''],
            ['b', '', ''],
          ],
          { dbname: 'ProcessInfoListView' },
        ),
        {
          dbname: 'addresses',
          ...detailGroup(columns, [['x', '', '']], { dbname: 'addresslist' }),
          title: '地址',
        },
      ],
    },
    { url, page: new ProcessReport() },
  ) as ProcessReport;

const rowsOf = ({ listview }: Field) => listview!.rows.map((row) => [...row]);

test('a chosen category is posted wherever the form has it', async () => {
  const page = open();
  vi.mocked(post).mockResolvedValue(answer({}));
  await page.gongxuCallback({
    dbname: 'CateName',
    value: '3,4',
    callback: [{ procname: 'OnCateidCallBack' }],
  });
  expect(lastRequest().values).toMatchObject({ CATEID: '3,4', __billbackevent: 'OnCateidCallBack' });
});

test('a choice in a cell is told to the server, and changes its row', async () => {
  const page = open();
  const typejson = '{"callback":[{"procname":"Page.titleChange"}]}';
  const newdatas = [
    { celldbname: null, newvalue: 'x' },
    { celldbname: 'TITLE', newvalue: 'new' },
    { celldbname: 'none', newvalue: 'x' },
  ];
  vi.mocked(post).mockResolvedValue(answer({ newdatas }));
  await page.lwvCallback({ dbname: 'title', index: 0, rowindex: 1, typejson });
  expect(lastRequest().values).toMatchObject({
    __callname: 'Page.titleChange',
    __coldbname: 'title',
    __rowindex: 1,
    __cellindex: '',
    __currrowdata: '["b","",""]',
  });
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['a', 'new']);
  await page.lwvCallback({ dbname: 'title', typejson: '{}' });
  expect(post).toHaveBeenCalledOnce();
});

test('what was picked goes into its row of the detail list, and into no other list', () => {
  const page = open();
  const src = page.detailList[1]!.details.find(({ dbname }) => dbname === 'OriSeralNumber')!;
  page.listGongxuCallback({ codeProductID: 5, codeProduct: 'SN5', src, position: 1 });
  page.listGongxuCallback({ codeProductID: 6, src, position: 7 });
  expect(rowsOf(page.lvwData)).toEqual([
    ['a', '', ''],
    ['b', 5, 'SN5'],
  ]);
  expect(rowsOf(page.bill.groups![2]!.fields[0]!)).toEqual([['x', '', '']]);
  expect(page.detailList[1]!.details.map(({ value }) => value)).toEqual([5, 'SN5']);
});

test('the page of the wage share gets what it is about, and gives back its rule', async () => {
  const page = open();
  vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  vi.mocked(post).mockResolvedValue(answer({}));
  const rule: Field = { dbname: 'WageShareRole', value: 2 };
  await page.gongxujumpCallback(rule);
  expect(vi.mocked(post).mock.lastCall![0]).toBe(
    'http://erp/a/ProcessReportWageShareRole_Mobile.ashx?cateIds=1&TaskId=8&wsRole=2&wfpId=9',
  );
  app.sendMessage('updatewagesharerolecallback', 3);
  app.MessagePoll.TryRecSystemMessage();
  expect(rule).toMatchObject({ value: 3, text: '按工作时长', remark: '设置' });
});

const isNewIn = (uistatetext: string) =>
  isNewReport({ qvml: { header: {}, body: { bill: { uistatetext } } } });

test('a new report is known in the language of the user, too', () => {
  openFakePage({}, { language: languageText({ 添加: 'Add' }) });
  expect(['添加', 'Add', '修改'].map(isNewIn)).toEqual([true, true, false]);
});
