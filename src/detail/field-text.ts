/**
 * What a read-only page shows of a field: its text as markup, with decimals, option names, files and unit. Texts of the
 * server stand in it as they came, so it is cleaned where it is drawn; only what is built here is escaped.
 */
import { shownPlaces } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty, isSet } from '@/document/values';
import { escaped, fileLink, picture, serverFile } from '@/fields/file-markup';
import { storedHostUrl, withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { Field, StoredFile } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

/** A field, or what a list says of one of its columns. */
export interface ReadField extends Field {
  dateui?: string;
  /** Of a barcode: its kind, whether the code stands below it, and the code. */
  codetype?: string;
  generatelabel?: string | number;
  defaultValue?: string | number;
  ui?: { width?: number | string; height?: number | string; forecolor?: string };
}

/** The row that a column's text belongs to, and the places of its cells by the names of the columns. */
export interface TextRow {
  row?: readonly unknown[];
  index?: Record<string, number | undefined>;
}

export function fieldText(field: ReadField, given?: unknown, place: TextRow = {}): string {
  const { uitype = '', fronttext, text, value, defvalue } = field;
  const raw = String([given, text, value, defvalue].find((one) => !isEmpty(one)) ?? '');
  const shown = (kinds[uitype] ?? unchanged)(withPlaces(raw, field), field);
  const unit = unitOf(field, place);
  return `${fronttext ? `${fronttext} ` : ''}${shown}${unit && ` ${unit}`}`;
}

function withPlaces(text: string, field: ReadField): string {
  if (!/^[+-]?(?:\d+\.?\d*|\.\d+)$/.test(text) || window.isCustomField(field.dbname)) return text;
  const places = shownPlaces(field);
  if (places === undefined) return text;
  const number = String(Bill.FormatNumber(text, places));
  if (field.uitype !== 'moneybox') return number;
  return number === '0' ? '' : number.replace(/\d(?=(?:\d{3})+\.)/g, '$&,');
}

type Kind = (text: string, field: ReadField) => string;

const unchanged: Kind = (text) => text;
const unlessZero = (text: string) => (text === '0' ? '' : text);

const options: Kind = (text, { source }) => {
  const list = source?.options;
  if (!list?.length) return unlessZero(text);
  const chosen = list.filter(({ v }) => text.split(',').includes(String(v)));
  return chosen.map(({ n }) => n).join(',') || (text === '-1' ? '' : unlessZero(text));
};

const kinds: Record<string, Kind | undefined> = {
  linkbox: (text, { links }) =>
    links?.length ? links.map(({ title = '' }) => title).join(',') : unlessZero(text),
  htmlfield: (_, field) => compositeText(field),
  selectbox: options,
  select: options,
  checkbox: options,
  checkboxs: options,
  radioboxs: options,
  selectcheckbox: options,
  uploadbox: (text, { files }) =>
    files
      ? chosenFiles(text, files)
          .map((file) => (isPicture(file) ? picture(serverFile(file)) : fileLink(file)))
          .join('')
      : text,
  picturebox: (text, { files }) =>
    files
      ? chosenFiles(text, files)
          .map((file) => picture(pictureFile(file)))
          .join('')
      : text,
  datebox: (text, { dateui, dbtype }) => {
    const kind = dateui || dbtype;
    if (kind === 'datetime') return text;
    const parts = text.split(':');
    if (kind === 'dateminute') return parts.length === 3 ? parts.slice(0, 2).join(':') : text;
    return text.split(' ')[0]!;
  },
  barcodebox: (_, field) => {
    const code = field.defaultValue || field.value || '';
    return `${picture(barcodeAddress(field, String(code)))}<input type="hidden" value="${escaped(code)}">`;
  },
};

/** The fields inside a composite one stand in its markup, or behind it. */
function compositeText({ formathtml = '', dbname, children = [] }: ReadField): string {
  let markup = formathtml.replace(/style='padding-left:15px'|margin-left:1em/g, '');
  if (dbname === 'stimebar') markup = markup.replace(/white-space:nowrap/g, '');
  if (markup.startsWith('&nbsp;')) markup = markup.replace(/&nbsp;/g, '');
  for (const child of children) {
    const { uitype, value } = child;
    if (!markup.includes('@')) markup += String(value ?? '').replace(/&nbsp;?/g, '');
    else {
      const text = uitype === 'progressbar' ? progressBar(fieldText(child)) : fieldText(child);
      markup = markup.replace(`@${child.dbname}`, () => text);
    }
  }
  return markup;
}

function progressBar(share: string): string {
  const percent = Math.round(Number(share) * 10000) / 100 || 0;
  return (
    '<span class="fitem-text fitem-progressbar"><span class="fitem-pgb-box card-bar">' +
    `<i class="item-pgb-line" style="width:${percent}%"></i></span>` +
    `<span class="fitem-pgb-num">${percent}%</span></span>`
  );
}

// Files and pictures

const chosenFiles = (text: string, files: StoredFile[]) =>
  files.filter(({ dbhwnd }) => text.split(',').includes(String(dbhwnd)));

/** The address of a picture, which may lie on the equipment server. */
export function pictureFile(file: StoredFile): string {
  const { filepath = '' } = file;
  if (filepath.startsWith('http')) return filepath;
  return isSet(window.newApp?.qvml?.header.ismes) ? (stored('mesb') ?? '') + filepath : serverFile(file);
}

const isPicture = ({ filepath = '' }: StoredFile) => /\.(?:jpe?g|png|gif)/i.test(filepath);

function barcodeAddress(field: ReadField, code: string): string {
  const { codetype, ui, generatelabel } = field;
  const width = String(ui?.width || '');
  const [address, parameters]: [string, Record<string, unknown>] =
    codetype === 'qrcode'
      ? [
          `${storedHostUrl()}/code2/view.asp`,
          { sn: 'view', data: code, errorh: 3, width: width || 160, height: width || 160 },
        ]
      : [
          (currentWindow()?.url ?? '').split('?')[0]!,
          {
            __msgid: 'sys.fields.getbarcodeimage',
            width,
            height: ui?.height || 40,
            codetype,
            code,
            generatelabel,
            __sys_mobile_session: windowDocument()?.header.session,
          },
        ];
  return Object.entries(parameters).reduce(
    (url, [name, value]) => withParameter(url, `${name}=${encodeURIComponent(String(value ?? ''))}`),
    address,
  );
}

/** What stands behind the text. It may name cells of the row. */
function unitOf({ unit = '', remark = '' }: ReadField, { row = [], index = {} }: TextRow): string {
  const text = `${unit ?? ''}${remark ?? ''}`;
  // Not a unit, but what a phone number may be used for.
  if (text.includes('callbox=')) return '';
  const cell = (name: string) => row[index[name] ?? index[name.toLowerCase()] ?? -1] ?? '';
  const placeholders = /\{@\w+\}/.test(text) ? (['{@name}'] as const) : (['@name'] as const);
  const filled = fillTemplate(text, cell, { placeholders: [...placeholders] });
  return filled && filled === t('工序异常') ? `<span class="ycclass">${filled}</span>` : filled;
}
