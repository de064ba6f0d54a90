import { pathOf, sizeOf } from '../company/files.ts';
import type { Page, PageRequest, Pages, ServiceAnswer } from '../framework/page.ts';
import { asPdf, asPicture, cut, type Mark, paper, seal } from '../framework/sheets.ts';
import { orderSheets, signatures, templates } from './order-sheets.ts';

const seals = [
  { id: 1, title: '采购专用章' },
  { id: 2, title: '合同专用章' },
];
/** Of all seals. */
const sealPassword = '246810';

const printers = [
  { printerid: 'office', printername: '采购部激光打印机' },
  { printerid: 'gate', printername: '一号仓库收货口针式打印机' },
  { printerid: 'spare', printername: '会议室打印机（未开机）' },
];

/** The kind of bill that has templates. */
const purchaseOrder = 'caigou';

/** Makes files of orders, with what the client needs to choose how. */
const preview: Page = (request) => {
  switch (request.command) {
    case 'gettemplatelist':
      return { data: request.query.get('sort') === purchaseOrder ? templates : [] };
    case 'getsignlist':
      return { data: seals };
    default:
      return printedFile(request);
  }
};

function printedFile({ company, query }: PageRequest): ServiceAnswer {
  const order = company.orders.find(({ ord }) => ord === Number(query.get('ord')));
  const template = templates.find(({ Id }) => Id === Number(query.get('templateid')));
  if (!order || !template) return { message: '单据或打印模板已被删除' };
  const chosen = query.get('Hsignature') ?? query.get('pagingseal');
  if (chosen !== null && query.get('password') !== sealPassword) return { message: 'Wrong Password' };

  const sheets = sealed(orderSheets(order, company, template), query, template.copies?.length);
  const pdf = company.files.add(`${order.code}.pdf`, 'application/pdf', Buffer.from(asPdf(sheets)));
  const drawing = company.files.add(`${order.code}.svg`, 'image/svg+xml', Buffer.from(asPicture(sheets)));
  return { data: { pdfurl: `~/${pathOf(pdf)}`, jpegurl: `~/${pathOf(drawing)}`, filesize: sizeOf(pdf) } };
}

/** The sheets with a whole seal on the last one of each copy, and with one across the edges of all. */
function sealed(sheets: Mark[][], query: URLSearchParams, copies = 1): Mark[][] {
  const sealOf = (parameter: string) => seals.find(({ id }) => id === Number(query.get(parameter)))?.title;
  const whole = sealOf('Hsignature');
  const across = sealOf('pagingseal');
  const size = 96;
  const part = size / sheets.length;
  const top =
    { Top: 60, Bottom: paper.height - size - 60 }[query.get('vertical') ?? ''] ?? (paper.height - size) / 2;
  const edge = query.get('horizontal') === 'Left' ? 0 : paper.width - part;
  return sheets.map((marks, index) => [
    ...marks,
    ...(across ? [cut(seal(across, edge - index * part, top, size), edge, part)] : []),
    ...(whole && (index + 1) % (sheets.length / copies) === 0
      ? [seal(whole, 130, signatures - size / 2, size)]
      : []),
  ]);
}

/** The printers of the company, and what they are sent. */
const printing: Page = ({ query, company }) => {
  if (query.get('t') === 'getprinterlist') return { list: printers };
  const isThere = company.files.at(query.get('pdfurl')?.slice(2) ?? '');
  if (!isThere) return { message: '打印文件已过期，请重新选择打印模板' };
  return { message: query.get('printerid') === 'spare' ? '打印机未开机' : '发送成功' };
};

export const pages: Pages = {
  'sysn/view/comm/TemplatePreview.ashx': preview,
  'sysn/view/remoteprint/RequestHandleForMobile.ashx': printing,
};

/** The address at which an order is printed. */
export const printAddress = (ord: number) =>
  `sysn/view/comm/TemplatePreview.ashx?sort=${purchaseOrder}&ord=${ord}`;

export const english = {
  单据或打印模板已被删除: 'The document or its template has been deleted',
  '打印文件已过期，请重新选择打印模板': 'This file is too old, please select the template again',
  打印机未开机: 'The printer is switched off',
  发送成功: 'Sent to the printer',
};
