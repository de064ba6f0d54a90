import { expect, it } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { BillRecord } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { knownForm } from './known-forms';

const list = (dbname: string): BillRecord => ({ groups: [detailGroup({}, [], { dbname })] });

it.each<[bill: BillRecord, page: string | undefined, url?: string]>([
  [list('appPaylist'), 'ExpensePage'],
  [{}, 'ExpensePage', 'http://erp/sysn/uview/finace/a.ashx'],
  [{ ...list('lines'), caption: '报价修改' }, 'QuotationForm'],
  [{ ui: { title: '采购添加(草稿)' } }, 'PurchaseForm'],
  [{ caption: '盘点明细编辑' }, 'CountedLine'],
  [{ ...list('shouhuolist'), caption: '收货修改' }, 'PurchaseForm'],
  [{ ...list('ConstructionReportLaborCost'), caption: '审批执行' }, 'ConstructionReport'],
  [{ groups: [{ fields: [{ dbname: 'CateName' }] }] }, 'ProcessForm'],
  [list('lines'), undefined],
])('the form %j has the page %s', async (bill, page, url) => {
  openEditor(bill, { url });
  expect((await knownForm(windowDocument()!))?.page.name).toBe(page);
});
