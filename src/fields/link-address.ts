/** Where the picker of a link field lies. The server writes its address with the names of fields in it. */
import { cellContent } from '@/document/cells';
import { listsOf, shownList } from '@/document/detail-list';
import { readNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { addressValue, applicationRoot, withParameter } from '@/shell/addresses';
import type { Field, Flag } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { formFields } from './form';

declare global {
  interface PageRoot {
    /** Where a picker lies, for forms whose address misses it. */
    pickerAddress?(address: string): string;
  }
}

interface PickerCall {
  barevent?: { callback?: string };
  keyevent?: { callback?: string };
  /** Which fields of the form take which columns of the chosen row. */
  returndatacols?: string;
  /** Several rows can be chosen. */
  ismulti?: Flag;
}

export interface LinkRecord extends Field {
  autocomplete?: Field['autocomplete'] & PickerCall;
  /** The form is the first step of a claim for expenses. */
  isBxFirst?: boolean;
  /** The card on which the field stood when a choice was made. */
  position?: number;
}

/** The address that a field's own record hides in a call. */
export const callbackOf = ({ autocomplete }: LinkRecord) =>
  autocomplete?.barevent?.callback || autocomplete?.keyevent?.callback || '';

/** Addresses may stand behind the word "url:". */
export const afterPrefix = (address: string) => /url:(.*)$/s.exec(address)?.[1] ?? address;

/** The address of a path that begins at the application's root. */
export const fromRoot = (path: string) => applicationRoot() + path.replace(/^\/+/, '');

/** Pickers whose paths begin there, whatever the page. */
const rootPickers =
  /SYSN\/view\/ProduceV2\/(?:WorkAssign\/MobileWorkAssignList|workflow\/MobileWorkflowChooseList)\.ashx\?/;

/** The address that the field's own record gives; empty when it gives none. */
export function linkAddress(field: LinkRecord, siblings?: Field[]): string {
  const source = field.url || field.links?.[0]?.url || callbackOf(field);
  if (!source) return '';
  const path = afterPrefix(source);
  const given = rootPickers.test(source) ? fromRoot(path) : window.getvirurl(path);
  const address = window.newApp?.pickerAddress?.(given) ?? given;
  return new URL(fillFromGroup(address, siblings), location.href).href;
}

/** Fills in the values of the other fields of the group. Names that none of them has are left to the bill. */
function fillFromGroup(address: string, siblings?: Field[]): string {
  const isBraced = /\{@\w+\}/.test(address);
  if (siblings) {
    if (address.includes('view/AutoCompletes/XLHAutocomPage.ashx')) return address;
    const valueOf = (name: string) => {
      const field = siblings.find(({ id, dbname }) => dbname === name || (isBraced && id === name));
      return field && (field.value ?? '');
    };
    return fillTemplate(address, valueOf, { placeholders: [isBraced ? '{@name}' : '@name'], url: true });
  }
  if (!/@\w/.test(address) || !address.includes('xlh')) return address;
  const view = addressValue(currentWindow()?.id);
  const query = `__fielddbname=OriSeralNumber_0&__webviewid=${view}&__displayuitype=urlpage`;
  return withParameter(address, query);
}

/** The address with the values of the whole bill and of the field's card; nothing when it has no names in it. */
export function billAddress(field: LinkRecord, position?: number, fill = fillFromBill): string | undefined {
  const template = callbackOf(field);
  if (!template.includes('@') || template.includes('http')) return undefined;
  const path = afterPrefix(fill(template, position));
  // A value may hold anything; the steps are those of the path.
  return path.split('?')[0]!.includes('../') ? window.getvirurl(path) : fromRoot(path);
}

export function fillFromBill(template: string, position?: number, values = billValues(position)): string {
  return fillTemplate(template, (name) => values.get(name) ?? '', {
    placeholders: ['{@name}', '@name', '@[name]', '@{name}'],
    url: true,
  });
}

/** For the place where a line is stored: how much there is of it counts, too. */
export function fillWithQuantity(template: string, position = -1): string {
  const { dbname = '', value } = window.newApp?.detailList?.[position]?.infos.pNum ?? {};
  return fillFromBill(template, position, billValues(position).set(dbname, readNumber(value) || 0));
}

/** Values by name. What stands on the card counts before what stands in the form. */
function billValues(position = -1): Map<string, unknown> {
  const { isManyMX, detailList } = window.newApp ?? {};
  const values = new Map<string, unknown>();
  const add = ({ dbname = '', value }: Field) => {
    values.set(dbname, dbname === 'ToolsJsonResult' ? app1.base64.encode(value) : value);
  };
  const card = detailList?.[position];
  const place = card ? shownList(window.newApp!).place(card) : position;
  for (const field of formFields()) {
    if (field.uitype !== 'listview' || isManyMX) add(field);
    else {
      const { headers = [], showmaps = [] } = field.listview ?? {};
      const row = field.listview?.rows?.[place];
      headers.forEach(({ dbname = '' }, column) => {
        // The card has the others.
        if (row && !showmaps.includes(column)) values.set(dbname, cellContent(row[column]).value);
      });
    }
  }
  if (card) [...card.details, ...card.infos.pInfos, card.infos.pName].forEach(add);
  const [, ...others] = isManyMX ? listsOf(window.newApp!) : [];
  for (const { cards } of others) cards[position]?.details.forEach(add);
  return values;
}

/** For the stock that a line is taken from: the line's cells, and the warehouse of the form. */
export function fillFromRow(template: string, position = -1): string {
  const list = shownList(window.newApp ?? {});
  const line = list.line(list.keyAt(position) ?? '');
  const warehouses = formFields().filter(({ dbname }) => dbname === 'ck');
  const warehouse = (name: string) => (name === 'ck' ? (warehouses[warehouses.length - 1]?.value ?? '') : '');
  const withWarehouse = fillTemplate(template, warehouse, { placeholders: ['@[name]'], url: true });
  const cell = (name: string) => cellContent(line?.get(name)).value ?? '';
  return fillTemplate(withWarehouse, cell, { placeholders: ['@name'], url: true });
}
