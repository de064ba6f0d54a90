/** What a link field does with the answer of its picker: what it takes of each kind, and what it tells the page. */
import { cellContent } from '@/document/cells';
import { eventName, fieldCallback } from '@/document/field-callback';
import { isIncomplete } from '@/document/form-changes';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { writeCell } from './card-row';
import { fillFields, type Row } from './fill-rule';
import { formFields, formTitle } from './form';
import { noteValues } from './former-values';
import type { LinkControl } from './link-control';
import { type PickedRow, type PickerAnswer, type PickerAnswers, takenOf } from './picker-answers';

declare global {
  interface PageRoot {
    /** A choice may concern the rest of the form. */
    listCallback?(choice: never, goesOn?: unknown): unknown;
  }
}

/** The first of these columns that holds something is the text of a picked row. */
const titles = [
  'title',
  'WAtitle',
  'intro',
  'cpname',
  'gysname',
  'GXname',
  'ProductTitle',
  'Title',
  'name',
  'codeProduct',
  'ReportTitle',
];

/** And the first of these its value. */
const numbers = ['ord', 'Ord', 'id', 'ID', 'codeProductID'];

function rowOf({ cols, row }: PickedRow): Row {
  const cells: Row = {};
  cols.forEach(({ id, dbname }, place) => {
    const name = id || dbname;
    if (name) cells[name] = row[place];
  });
  return cells;
}

const firstOf = (row: Row, names: string[], member: 'text' | 'value') =>
  (names.map((name) => cellContent(row[name])[member]).find(Boolean) ?? '') as string | number;

/** A requisition that is made for an order names the order elsewhere. */
const isOrderOfRequisition = ({ dbname }: Field) =>
  dbname === 'PoTitle' && Boolean(window.newApp?.qvml?.url?.includes('MobileOrdersAdd.ashx'));

function takeSeveral(field: LinkControl, names: unknown[], ids: unknown[]): void {
  field.take(names.join(','), ids.join(','));
  field.datas.defvalue = field.datas.value;
}

/** The rights of the persons with whom a document is shared, by the fields that hold them. */
const rights = { share1: 'share1', share2: 'share2', postView: 'postview', postDown: 'postdown' } as const;

const handlers: {
  [Model in keyof PickerAnswers]: (field: LinkControl, answer: PickerAnswers[Model]) => void;
} = {
  radioCb(field, answer) {
    const { datas, position } = field;
    field.take(answer.text, answer.value);
    const callback = fieldCallback(datas);
    Object.assign(answer, {
      dbname: datas.dbname,
      v: answer.value,
      n: answer.text,
      ...(callback && { callback }),
    });
    if (isOrderOfRequisition(datas)) datas.text = answer.n = '';
    field.emit('applyusercallback', answer, position);
  },

  checkCb(field, { selectDataName, selectDataId }) {
    takeSeveral(field, selectDataName, selectDataId);
    const { datas, position } = field;
    if (!eventName(datas)) return;
    datas.position = position;
    field.emit('gongxucallback', datas);
  },

  shareCb(field, { selectData, selectDataName, selectDataId }) {
    takeSeveral(field, selectDataName, selectDataId);
    for (const record of window.newApp?.bill?.groups?.[0]?.fields ?? []) {
      const right = rights[record.dbname as keyof typeof rights];
      if (!right) continue;
      const granted = selectData.filter((person) => Number(person[right]) === 1);
      record.value = record.text = record.defvalue = granted.map(({ ord }) => ord).join(',');
    }
  },

  listCb(field, answer) {
    const { datas, position } = field;
    const before = datas.value;
    const row = rowOf(answer.sourceData);
    datas.text = firstOf(row, titles, 'text');
    datas.value = firstOf(row, numbers, 'value');
    if (datas.autocomplete?.returndatacols) fillFields(field, row, datas.autocomplete.returndatacols);
    if (isOrderOfRequisition(datas)) datas.text = '';
    if (datas.dbname === 'RGTxt' && String(datas.value).includes('<span')) {
      [datas.text] = String(datas.value).split('<span');
    }
    field.take(datas.text, datas.value);

    const isNew =
      String(datas.value) !== String(before) ||
      ['RGTxt', 'PoTitle'].includes(datas.dbname ?? '') ||
      isIncomplete(eventName(datas) ?? '');
    if (isNew) field.emit('listcallback', Object.assign(row, { src: datas, position }));
    if (window.dealBxData) field.emit('supcallback', answer, position);
  },

  listMultiCb(field, { cbList, isCleared }) {
    if (!cbList?.length && !isCleared) return;
    const { text, values } = takenOf(cbList ?? []);
    const isOne = formTitle().includes(t('质检明细'));
    field.take(text, (isOne ? values.slice(0, 1) : values).join(','));
  },

  assignKu(field, { text, value }) {
    const { datas, position } = field;
    Object.assign(datas, { text, value });
    // The page computes with the quantities in the rows.
    writeCell(datas, position, value);
    field.emit('listcallback', datas);
  },

  address(field, answer) {
    field.emit('addresscallback', Object.assign(answer, { dbname: field.datas.dbname }));
  },

  checkCarCb(field, answer) {
    field.emit('selectcar', Object.assign(answer, { position: field.position }));
  },
};

/** Answers of other kinds change nothing. */
export function takeAnswer(field: LinkControl, answer: PickerAnswer | null): void {
  const handle = handlers[answer?.cbModel as 'radioCb'] as ((...args: unknown[]) => void) | undefined;
  if (!handle) return;
  noteValues(...formFields(), field.datas);
  handle(field, answer);
}
