import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { editorScript } from '@/editor/editor-script';
import { lastRequest } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { processReport } from './process-report';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} }));

const columns = { id: {}, OriSeralNumber: { display: 'editable' }, hgNum: { display: 'editable' } };
const child = (dbname: string) => ({ dbname });

function open() {
  const tools = {
    ...child('BtnAppointTools'),
    autocomplete: { keyevent: { callback: 'a?x=1&ToolsJsonResult=old' } },
  };
  return openEditor(
    {
      caption: '工序汇报',
      groups: [
        {
          fields: [
            { dbname: 'box', children: [child('Wtime'), child('ToolsStatus'), tools] },
            { dbname: 'ToolsJsonResult', value: '' },
            { dbname: 'IsHasUseTools', value: '0', defvalue: '2' },
          ],
        },
        detailGroup(columns, [[1, '11', 5]], { dbname: 'ProcessInfoListView' }),
      ],
    },
    {
      url: 'http://erp/a/ProcessReport_Mobile.ashx',

      script: () => editorScript(processReport()),
    },
  );
}

function send(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

test('rows that the server adds go by the names of their columns; their serial numbers are taken', () => {
  const page = open();
  const headers = [{ name: 'hgNum' }, { name: 'ID' }, { name: 'OriSeralNumber' }];
  send('listViewAddRows', { headers, rows: [[3, 2, '12']] });
  expect(page.lvwData.listview!.rows.map((row) => [...row])).toEqual([
    [1, '11', 5],
    [null, '12', 3],
  ]);
  expect(page.detailList).toHaveLength(2);
  expect(window.getJumpXLHurl!('x?a=1')).toBe('x?a=1&afv_notexistsids=11,12');
});

test('a tap adds one row, however quick the next one is; the report holds it when it is saved', async () => {
  const page = open();
  const rows = { headers: [{ name: 'hgNum' }], rows: [[3]] };
  const scripttext = `var __js_v_vr1={};var __js_v_vr2=${JSON.stringify(rows)};Bill.ListViewAddRows(__js_v_vr1,__js_v_vr2)`;
  vi.mocked(post).mockImplementation(async (_url, envelope) => {
    if (!String(envelope).includes('appendrow')) return { header: {}, body: {} };
    return { header: {}, body: { callback: { scripttext } } };
  });
  window.gongxuchange!();
  await Promise.resolve();
  window.gongxuchange!();
  expect(await completeForm()).toBe(true);
  expect(page.lvwData.listview!.rows.map((row) => [...row])).toEqual([
    [1, '11', 5],
    [null, null, 3],
  ]);
});

test('the server reckons the working time when quantities or dates change, and only then', async () => {
  const page = open();
  const [time] = page.bill.groups![0]!.fields[0]!.children!;
  vi.mocked(post).mockClear();
  page.sumvUpdate({ dbname: 'Reason' });
  expect(post).not.toHaveBeenCalled();
  const scripttext = 'var __js_v_vr1="Wtime";var __js_v_vr2="4;5";ui.close()';
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext } } });
  page.sumvUpdate({ dbname: 'ExecDateBegin' });
  expect(lastRequest().cmdtxt).toBe('OnExecDateChange2');
  await vi.waitFor(() => expect(time).toMatchObject({ text: '4;5', value: '4;5' }));
});

test('the newest working time counts, whichever answer comes last; one without a time says nothing', async () => {
  const page = open();
  const [time] = page.bill.groups![0]!.fields[0]!.children!;
  const answers: ((time: string) => Promise<void>)[] = [];
  vi.mocked(post).mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push(async (hours) => {
          resolve({ header: {}, body: { callback: { scripttext: `var __js_v_vr2="${hours}"` } } });
          await new Promise((done) => setTimeout(done));
        });
      }),
  );
  for (const dbname of ['hgNum', 'fgNum', 'ExecDate']) page.sumvUpdate({ dbname });
  await answers[2]!('');
  await answers[1]!('2');
  expect(time!.value).toBe('2');
  await answers[0]!('1');
  expect(time!.value).toBe('2');
});

test('chosen tools are kept, and named to the page on which they are chosen', () => {
  const [box, result] = open().bill.groups![0]!.fields;
  expect(window.checkProductIsHasUseTools!()).toBe('2');
  send('utensilsManager', { oldData: [{ ProductID: 1 }], encodeData: 'new', UsedNum: 1 });
  expect(result!.value).toBe('[{"ProductID":1}]');
  const [, status, button] = box!.children!;
  expect(status!.value).toBe('已指定');
  const callback = 'a?x=1&ToolsJsonResult=new';
  expect(button!.autocomplete).toEqual({ keyevent: { callback }, barevent: { callback } });
});
