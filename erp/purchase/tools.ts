import type { ToolButton } from '../../src/shell/page-document.ts';
import { printAddress } from '../printing/printing.ts';

/** A tool that opens a page of an order's form. */
export const tool = (
  dbname: string,
  title: string,
  ico: string,
  query: string,
  page = 'caigoubill.ashx',
): ToolButton => ({ dbname, title, ico, cmdkey: '_url', url: page + query });

export const print = (ord: number): ToolButton => ({
  ...tool('print', '远程打印', 'print', ''),
  url: printAddress(ord),
});
