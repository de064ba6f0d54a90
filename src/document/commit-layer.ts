/** The sheet that the server lays over a bill after a save: its totals, and what it asks for before it ends. */
import type { BillLayer, Field, ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { fieldsOf } from './form-fields';
import { fixedDecimals, readNumber } from './numbers';

export interface CommitLayer {
  show: boolean;
  headers: { title?: string };
  /** Whether the user may see the bill's total. */
  isShowBottomMoney: boolean;
  body: { fields: Field[] };
  /** Missing when the sheet has no buttons. */
  footers?: { btns: ToolButton[]; info?: { money1: string; title?: string } };
}

declare global {
  interface PageRoot {
    commitLayerData?: CommitLayer;
    isLayerDialog?: boolean;
    isShowBottomCommitMoney?: boolean;
  }
  interface Window {
    /** Opens the first of the layers that a save has answered. */
    addBillLayer(layers: BillLayer[]): void;
  }
}

const amounts = ['money1', 'htmoney1'];

export function addBillLayer([layer]: BillLayer[]): void {
  const page = window.newApp;
  if (!layer || !page) return;
  const fields = fieldsOf(layer.groups);
  const record: CommitLayer = {
    show: true,
    headers: { title: layer.title },
    isShowBottomMoney: page.isShowBottomCommitMoney !== false,
    body: { fields },
  };
  if (layer.commandbuttons?.length) {
    record.footers = { btns: layer.commandbuttons };
    const amount = fields.filter(({ dbname = '' }) => amounts.includes(dbname)).pop();
    if (amount) {
      const value = readNumber(amount.value || amount.defvalue) || 0;
      const places = Number(windowDocument()?.header.moneybit) || 0;
      record.footers.info = { money1: fixedDecimals(value, places), title: amount.title };
    }
  }
  page.commitLayerData = record;
  page.isLayerDialog = true;
}
