import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { installMaterialCheck, type MaterialCheck } from './material-check';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

function open(...fields: Field[]): MaterialCheck {
  const bill = { caption: '物料核验', groups: [{ fields }] };
  const qvml: PageDocument = { header: { version: 'net' }, body: { bill }, url: 'http://erp/a/Check.ashx' };
  openFakePage({ qvml, url: qvml.url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  installMaterialCheck({ render: () => null }, {});
  window.onPageLoad!();
  return window.newApp as unknown as MaterialCheck;
}

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
});

test('the page sums up what was checked, and knows where the columns of a product stand', async () => {
  expect(open()).toMatchObject({
    checkNumArr: [0, 0],
    checkTitleArr: [{ title: '待核验' }, { title: '已核验' }],
  });
  const vheaders = [
    [
      { text: '产品名称', colindex: 2 },
      { text: '产品型号', colindex: 0 },
    ],
  ];
  const list = { dbname: 'list', listview: { headers: [], rows: [['M', '', 'N']], vheaders } };
  const page = open({ dbname: 'checkGroup', value: '3', remark: '../List.ashx' }, list, {
    dbname: 'other',
    listview: { headers: [], rows: [] },
  });
  expect(page.checkNumArr).toEqual(['3', 0]);
  expect(page.columnsIn(list)).toEqual([undefined, 2, undefined, 0]);
  expect([page.getImgUrl('/sysa/a.png'), page.getImgUrl()]).toEqual([
    'http://erp/sysa/a.png',
    '../assets/img/product-noimg.png',
  ]);
  await page.jumpDetail();
  expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/List.ashx');
});

test('a choice may lead to a question; the answer posts it again', async () => {
  const page = open({ dbname: 'step', value: 1 });
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  const choice = { dbname: 'step', callback: [{ procname: 'StepChange' }] };
  vi.mocked(post).mockResolvedValueOnce(
    `<ajaxscript>var breakcallbacksign='s';window.confirm("继续?")</ajaxscript>`,
  );
  await page.listCallback(choice);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '继续?' }));
  await page.sureDelete();
  expect(vi.mocked(post).mock.lastCall![1]).toContain('{"id":"sysbreakscriptitem_s","val":"1"}');

  // After a scan, the code is handled again.
  const getResult = vi.fn();
  vi.stubGlobal('getResult', getResult);
  Object.assign(window, { originData: 'code', sysbreakscriptitem_: 's' });
  page.isScanSwitch = true;
  await page.sureDelete();
  expect(getResult).toHaveBeenCalledWith('code');
  expect(page.isScanSwitch).toBe(false);
});
