/**
 * Takes a whole answer into the form, in three steps: which groups there are, what their fields hold, and what the
 * answer's layout says of the field in each place.
 */
import { changed, idOrDbname, mergeAnswer, namesakes } from '@/document/answer-merge';
import { calculate } from '@/document/expressions';
import { fieldNamed, fieldsOf, linkTitles } from '@/document/form-fields';
import { fixedDecimals, leadingNumber, withoutNoise } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { hasValue, optionsOf } from '@/fields/options';
import { clone } from '@/shell/clone';
import type { Field, FieldLayout, Group, GroupLayout, PageDocument } from '@/shell/page-document';
import { withDecimals } from './card-columns';
import type { EditorPage } from './editor-page';
import { keepField } from './kept-fields';

declare global {
  interface FormHooks {
    /**
     * Takes the values of the answer in the place of the page's own way: gives the groups with them, or writes them into
     * those that it gets.
     */
    dealCallbackData?(page: PageRoot, answer: PageDocument, groups: Group[]): Group[] | void;
  }
}

export function takeWholeAnswer(page: EditorPage, answer: PageDocument): void {
  const { callback, bill } = answer.body ?? {};
  replaceDeleted(page, answer);
  page.checkIsUpdateGruops(answer);
  page.bill.groups = withValues(page, answer);
  page.updateBillDatasUi(callback?.layouts ?? bill?.groups ?? [], answer.scripttext);
  window.productChange?.(page.bill.groups ?? []);
  window.dealBxData?.();
}

/** The later one of a name counts. */
const byName = (groups: Group[] = []) => new Map(groups.map((group) => [group.dbname, group]));

/** A choice may change which fields a group has: the old ones are deleted, and the group has come anew. */
function replaceDeleted({ bill }: EditorPage, { body }: PageDocument): void {
  const { layouts = [], newbill } = body?.callback ?? {};
  const renewed = byName(newbill?.groups);
  for (const { dbname } of layouts.filter(({ deleted }) => isSet(deleted))) {
    const fields = renewed.get(dbname)?.fields;
    if (!fields) continue;
    for (const group of bill.groups ?? []) if (group.dbname === dbname) group.fields = fields;
  }
}

/** The form has the groups that the layout names, in its order. A layout without any says nothing of them. */
export function arrangeGroups({ bill }: EditorPage, { body }: PageDocument): void {
  const { layouts, newbill } = body?.callback ?? {};
  if (!layouts?.length) return;
  const own = byName(bill.groups);
  const renewed = byName(newbill?.groups);
  bill.groups = layouts.flatMap(({ dbname }) => own.get(dbname) ?? renewed.get(dbname) ?? []);
}

/** The page that the server makes anew for the refresh of a repair. */
const REPAIR = 'sysamobilephonesalesmanagerepairDealAdd_refresh_bill';

function withValues(page: EditorPage, answer: PageDocument): Group[] {
  const groups = page.bill.groups ?? [];
  const { callback, bill } = answer.body ?? {};
  if (bill?.id?.includes(REPAIR)) {
    const fields = bill.groups?.[0]?.fields;
    return groups.map((group, place) => (place === 1 && fields ? { ...group, fields } : group));
  }
  if (window.dealCallbackData) {
    const given = clone(groups);
    return window.dealCallbackData(page, answer, given) || given;
  }

  const made = fieldsOf(callback ? callback.newbill?.groups : bill?.groups);
  const renewed = namesakes(made);
  const operand = (name: string) => {
    const field = fieldNamed(made, name);
    return field && (field.defvalue || 0);
  };
  return mergeAnswer(
    groups,
    {},
    {
      group: (group) => group,
      field(field) {
        const source = renewed(field);
        return source ? keepField(field, completed(source, operand, page)) : field;
      },
    },
  );
}

/** A field as the server makes it, with what follows from the rest of it. */
function completed(field: Field, operand: (name: string) => unknown, page: EditorPage): Field {
  const { uitype, value, defvalue, formula, children, text } = field;
  const changes: Partial<Field> = { text: text ?? '' };
  if (uitype === 'numberbox' && isEmpty(value) && !isEmpty(defvalue)) {
    changes.value = withDecimals(defvalue, page.qvml.header.numberbit ?? 0);
  }
  // A formula that can't be worked out leaves what the server has sent.
  const result = formula && calculate(formula.replace('%', ''), operand as never);
  if (typeof result === 'number') changes.value = withoutNoise(result);
  if (children) changes.children = children.map((child) => changed(child, chosen(child)));
  const isHeld = page.keepsNewChoices && isEmpty(defvalue);
  return changed(field, { ...changes, ...(!isHeld && chosen(field)) });
}

/** What a choice holds and shows: its default is what the server holds now. */
export function chosen(field: Field): Partial<Field> {
  const { uitype, defvalue } = field;
  if (uitype === 'linkbox') {
    return { text: linkTitles(field), value: defvalue || '' };
  }
  if (uitype !== 'selectbox') return {};
  const option = optionsOf(field)
    .filter((option) => hasValue(option, defvalue))
    .pop();
  return option ? { text: option.n, value: option.v } : {};
}

/** Fields that choose an address hide while its card is shown. */
const addressFields: Record<string, 'hasAddress' | 'hasShipAddress' | undefined> = {
  addressID: 'hasAddress',
  ShipAddressID: 'hasShipAddress',
  DeliveryAddressID: 'hasAddress',
};

/** A layout says of a field what is shown and what has changed, if the field stands in the same place on the form. */
export function takeLayout(page: EditorPage, layouts: GroupLayout[], script = ''): void {
  page.bill.groups = mergeAnswer(
    page.bill.groups ?? [],
    { layouts },
    {
      group: (group) => group,
      field(field, { here }) {
        const name = idOrDbname(field);
        if (!here || !name || idOrDbname(here) !== name) return field;
        const address = addressFields[name];
        const visible = address ? !(script.indexOf(name) > 1 || page[address]) : here.nshow;
        return keepField(field, withAttributes({ ...field, visible }, here, page.qvml.header.numberbit));
      },
    },
  );
}

/** The quantities of a quality check. */
const checkedQuantities = ['NumTesting', 'SerialNumber', 'QTConform', 'NumScrap', 'NumBF'];

function withAttributes(field: Field, { dbname = '', newattributes }: FieldLayout, places?: number): Field {
  const members = field as unknown as Record<string, unknown>;
  for (const { n, v } of newattributes ?? []) {
    const isQuantity = Boolean(places) && checkedQuantities.includes(dbname) && /^\d+.?\d*$/.test(String(v));
    const given = isQuantity ? fixedDecimals(leadingNumber(v as string), places) : v;
    if (field.dbname === 'AssistNum' && window.contractmxedit && n !== 'display' && isEmpty(given)) continue;
    members[n] = n === 'display' ? given : written(field, given);
    if (n === 'value') members.text = given;
  }
  return field;
}

function written(field: Field, value: unknown): unknown {
  if (typeof value !== 'string' && typeof value !== 'number') return value;
  const number = value === '' ? NaN : leadingNumber(value);
  if (!isEmpty(field.numbit))
    return Number.isNaN(number) ? value : fixedDecimals(number, Number(field.numbit));
  const isWritten = Bill.isSupportFormatNumber(field) && (value === '' || !Number.isNaN(number));
  return isWritten ? Bill.FormatDecimalStr(field, value) : value;
}
