/**
 * Forms for applications, loans and repairs take the server's answer to a change in ways of their own: only its layout
 * counts, entry by entry. Loans also post their fields under other names.
 */
import { type MergeRules, changed, idOrDbname, mergeAnswer } from '@/document/answer-merge';
import { type BillValues, layoutOf } from '@/document/bill-values';
import { runEvent } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { dealCallbackData } from '@/editor/renewed-fields';
import { t } from '@/shell/language';
import type { Field, FieldLayout, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** What an entry changes about its field, beside whether it is there. */
type Changes = (entry: FieldLayout, field: Field) => Record<string, unknown>;

function takeLayout({ body }: PageDocument, changes: Changes): void {
  const bill = window.newApp?.bill;
  const { layouts } = body?.callback ?? {};
  if (!bill?.groups || !layouts) return;
  const rules: MergeRules = {
    group(group, { here }) {
      if (!here) return group;
      return here.deleted ? undefined : changed(group, { visible: here.visible });
    },
    field(field, { here }) {
      if (!here) return field;
      if (here.deleted) return undefined;
      if (here.updated) return field;
      return changed(field, here.newattributes?.length ? changes(here, field) : { visible: here.nshow });
    },
  };
  bill.groups = mergeAnswer(bill.groups, { layouts }, rules);
}

// Applications and repairs

const REPAIR = '维修单处理';

function takeApplication(answer: PageDocument): void {
  const page = window.newApp;
  if (page?.bill?.groups && [REPAIR, t(REPAIR)].includes(page.topbar?.topbarTitle ?? '')) {
    page.bill.groups = dealCallbackData(page, answer, page.bill.groups);
    return;
  }
  takeLayout(answer, (entry, field) => {
    if (idOrDbname(entry) !== idOrDbname(field)) return {};
    const changes: Record<string, unknown> = {};
    for (const { n, v } of entry.newattributes ?? []) {
      changes[n] = v;
      if (n === 'value') changes.text = v;
    }
    return changes;
  });
}

export const applicationHelpers = {
  doFieldCallBack: (event) => runEvent(event, takeApplication),
} satisfies Partial<BillMembers>;

// Loans and their return

/** What a change may say of a field beside its value; under any other name comes the value. */
const attributeNames: (keyof Field)[] = [
  'title',
  'caption',
  'text',
  'defvalue',
  'display',
  'visible',
  'nshow',
  'notnull',
  'source',
  'links',
  'url',
  'unit',
  'remark',
  'min',
  'max',
  'maxl',
  'numbit',
  'callback',
  'children',
  'formathtml',
  'discheckvalues',
];

const ofLoan: Changes = ({ newattributes = [] }) => {
  const changes: Record<string, unknown> = {};
  for (const { n, v } of newattributes) {
    if (attributeNames.includes(n as keyof Field)) changes[n] = v;
    else changes.value = v;
    if (n === 'value') changes.text = changes.defvalue = v;
  }
  return changes;
};

export const loanHelpers = {
  doFieldCallBack(event) {
    if (windowDocument()?.header.version === 'net') runEvent(event, (answer) => takeLayout(answer, ofLoan));
  },

  /** The fields by their ids, each with its value as it is held. */
  NetVerGetBillCBParams() {
    const { groups = [], ui } = windowDocument()?.body.bill ?? {};
    const values: BillValues = new Map(
      fieldsOf(groups).map(({ id, dbname = '', value, text }) => [
        id ?? dbname,
        isEmpty(value) ? text : value,
      ]),
    );
    const layout = groups.map((group) => layoutOf(group, ({ visible }) => isSet(visible)));
    return values.set('__uilayout', JSON.stringify(layout)).set('__billuiinfo', JSON.stringify(ui));
  },
} satisfies Partial<BillMembers>;
