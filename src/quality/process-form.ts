/** The form on which a process is inspected. What can be inspected comes as tasks, to which its other fields belong. */
import { cellContent } from '@/document/cells';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { callbackOf, type Question, tellServer } from '@/document/questions';
import { isEmpty } from '@/document/values';
import type { EditorPage } from '@/editor/editor-page';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Choice } from '@/editor/field-answers';
import { chosen } from '@/editor/form-renewal';
import { keepFields } from '@/editor/kept-fields';
import { addressValue, setParameter } from '@/shell/addresses';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import type { Cell, Field, Group, PageDocument } from '@/shell/page-document';
import {
  heldNumber,
  modeOf,
  processLines,
  type ProductionForm,
  productionForm,
  setFields,
  sumsIn,
} from './production-form';

const TASK = 'SJName';
const baseFields = () => form().bill.groups?.[0]?.fields ?? [];

/** A sample may be destroyed, where that is allowed; of all that was sent, nothing is. */
function showDestruction(mode: '0' | '1'): void {
  const isAllowed = readNumber(fieldNamed(baseFields(), 'BreakQCControlStrategy')?.value) === 1;
  const fields = fieldsOf(form().bill.groups);
  // The question follows the mode where it stands behind it.
  const place = fields.findIndex(({ dbname }) => dbname === 'QTMode');
  for (const field of place < 0 ? [] : fields.slice(place)) {
    if (field.dbname !== 'IsDestoryQC') continue;
    if (mode === '0') Object.assign(field, { value: '0', visible: false });
    else if (isAllowed) field.visible = true;
  }
}

const kind: ProductionForm = {
  lines: processLines,
  isOpen: (groups) =>
    !fieldsOf(groups).some(
      (field) => field.dbname === TASK && isEmpty(field.value) && isEmpty(field.defvalue),
    ),
  task: 'SJID',
  limit() {
    const isFree = heldNumber('QCBusiness') === 2 && heldNumber('InsQCControlType') === 0;
    return isFree ? Infinity : heldNumber('UpperLimit');
  },
  send: (sent) => ({ NumTesting: sent, SerialNumber: sent, QTMode: 0 }),
  test(tested, sent) {
    const mode = modeOf(readNumber(tested), readNumber(sent));
    showDestruction(mode);
    return { NumTesting: readNumber(tested) > readNumber(sent) ? sent : tested, QTMode: mode };
  },
  takeSums(sums) {
    const [tested, sent, passed, rework, scrap, mode, places] = sumsIn(sums);
    const text = (number = 0) => fixedDecimals(number, places);
    setFields({
      NumTesting: text(tested),
      QTConform: text(passed),
      NumScrap: text(rework),
      NumBF: text(scrap),
      ...(mode === 0 && { SerialNumber: text(sent) }),
    });
    window.updateProduct?.();
  },
};

// Choices

/** The task stands in a hidden field, which tells the server of it. */
function takeTask(choice: Choice): void {
  const task = fieldNamed(baseFields(), 'SJID');
  if (!task) return;
  task.text = cellContent(choice.Title as Cell).value as Field['text'];
  task.value = cellContent(choice.ID as Cell).value as Field['value'];
  choice.src!.callback = task.callback;
  // Where the answer gets lost, the save asks once more: so there has to be a button.
  window.productChange?.(form().bill.groups ?? []);
}

/** The tasks to choose from are those of the business. */
function takeBusiness({ v }: Choice): void {
  for (const field of baseFields()) {
    const { keyevent, barevent } = (field.dbname === TASK && field.autocomplete) || {};
    if (!keyevent?.callback || !barevent) continue;
    if (!/[?&]qcbusiness=/.test(keyevent.callback)) continue;
    const url = setParameter(keyevent.callback, 'qcbusiness', addressValue(v));
    keyevent.callback = barevent.callback = url;
  }
}

function listCallback(page: PageRoot, choice: Choice): unknown {
  if (choice.src?.title?.includes(t('关联质检任务'))) takeTask(choice);
  else if (choice.dbname === 'QCBusiness') takeBusiness(choice);
  return (page as EditorPage).listCallback(choice, true);
}

/** Takes what the server made anew: each field in the place of its own, and new ones into their group. */
function dealCallbackData(_page: PageRoot, answer: PageDocument, groups: Group[]): Group[] {
  const { callback, bill } = answer.body;
  const renewed = Bill.FieldUpdate(answer, groups);
  for (const { dbname, visible, fields } of (callback ? callback.newbill?.groups : bill?.groups) ?? []) {
    const own = renewed.filter((group) => group.dbname === dbname);
    fields.forEach((made, place) => {
      const isKnown = own.some((group) => fieldNamed(group.fields, made.dbname));
      const field = isKnown ? { ...made, ...chosen(made) } : made;
      for (const group of own) {
        if (isKnown) group.fields = group.fields.map((old) => (old.dbname === made.dbname ? field : old));
        else {
          group.fields.splice(place, 0, field);
          group.visible = visible;
        }
      }
    });
  }
  // The groups are copies: what says the same stays on the screen as it is.
  return keepFields(fieldsOf(form().bill.groups), renewed);
}

/** A number that was entered may concern the rest of the form. */
function changeSelectBox(field: Field): void {
  const event = eventName(field) ?? '';
  const question: Question = { event, command: ['Bill', 'init', 'SYSBillFieldCallBack', event] };
  void tellServer(question, (answer) => {
    const callback = callbackOf(answer);
    if (callback?.newbill?.groups) window.dealPageData(callback);
  });
}

export function processForm(): EditorScript {
  const { hooks } = productionForm(kind);
  return {
    hooks: {
      ...hooks,
      listCallback: (page, choice) => listCallback(page, choice as Choice),
      dealCallbackData,
      changeSelectBox,
      bill: {
        // Nothing isn't read as 0 here.
        FormatNumber: (text, places) =>
          text === '' && !Number(places) ? NaN : Bill.FormatNumber(text, places),
      },
    },
    commands: {
      gongxuProduct(groups: Group[]) {
        form().bill.groups = clone(groups);
      },
    },
  };
}
