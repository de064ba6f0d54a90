/**
 * The forms on which a process or a work order is inspected: how much was sent, how much of that was looked at, and what
 * came of it. The results may be entered line by line, on a page of their own, which then sends the sums.
 */
import { eventName } from '@/document/field-callback';
import { isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf, heldBy, lastNamed } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { saveWithApprovers } from '@/editor/approver-save';
import { type EditorScript, form } from '@/editor/editor-script';
import { computeFormulas } from '@/editor/input-end';
import type { BottomButton } from '@/frame/bottom-bar';
import type { ApproverChoice } from '@/frame/approver-layer';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

export type Value = Field['value'];
export type Values = Record<string, Value>;

/** A button for the page of the lines. */
export interface LinesPage {
  url: string;
  /** The fields that the address names. */
  obj: string[];
  /** The form's own page, in whose place it stands. */
  replaceitem: string;
}

export const processLines: LinesPage = {
  url: 'MobileAddQCMx.ashx?SJID=@TaskID&QTMode=@QTMode&waid=@waid&zjid=@zjid&InsQCControlType=@InsQCControlType',
  obj: ['TaskID', 'QTMode', 'waid', 'zjid', 'InsQCControlType'],
  replaceitem: 'MobileAddQC.ashx',
};

export const workOrderLines: LinesPage = {
  url: 'MobileQualityWorkOrderAddMx.ashx?ordQT=@TaskID&schemeID=@SchemeID',
  obj: ['TaskID', 'SchemeID'],
  replaceitem: 'MobileQualityWorkOrderAdd.ashx',
};

const linesButton = (page: LinesPage) => ({ text: t('质检明细'), type: 'mingxi', ...page }) as BottomButton;
const saveButton = (): BottomButton => ({
  dbname: '',
  text: t('保存'),
  type: 'confirm',
  cmdkey: 'SysBillSave',
});

export function showButtons(btns: BottomButton[]): void {
  form().bottomTools = { info: {}, btns, onlyHasBtns: true };
}

export const showSaving = (lines?: LinesPage): void =>
  showButtons([...(lines ? [linesButton(lines)] : []), saveButton()]);

// What the form holds

/** What a field holds, or starts with; of several with one name, the last counts. */
export function held(name: string, groups = form().bill.groups): Value {
  return heldBy(lastNamed(fieldsOf(groups), name));
}
export const heldNumber = (name: string) => readNumber(held(name)) || 0;

/** Sets the fields of these names. */
export function setFields(values: Values): void {
  for (const field of fieldsOf(form().bill.groups)) {
    const { dbname = '' } = field;
    if (Object.prototype.hasOwnProperty.call(values, dbname)) showValue(field, values[dbname]);
  }
}

export const withPlaces = (number: number) => fixedDecimals(number, windowDocument()?.header.numberbit);

/** A quantity as the form writes it, unless it has more decimals. */
export const written = (number: number) =>
  Number(withPlaces(number)) === number ? withPlaces(number) : number;

/** "0" when all that was sent is looked at, "1" for a sample. */
export const modeOf = (tested: number, sent: number, written = withPlaces): '0' | '1' =>
  tested > sent || written(tested) === written(sent) ? '0' : '1';

/** The sums of the lines: quantities first, then what the kind of form sends. */
export const sumsIn = (text: string): number[] => text.split('_').map((part) => readNumber(part) || 0);

/** What differs between the forms. */
export interface ProductionForm {
  lines: LinesPage;
  /** Whether something is chosen that can be inspected. */
  isOpen?(groups: Group[]): boolean;
  /** The field whose event tells the server of another task. */
  task: string;
  /** How much can be sent at most. */
  limit(): number;
  /** What follows from another quantity that was sent. */
  send(sent: Value): Values;
  /** What follows from another quantity that was looked at, of what was sent. */
  test(tested: Value, sent: Value): Values;
  /** The sums have come from the page of the lines. */
  takeSums(text: string): void;
}

const compute = () => computeFormulas(form().bill.groups);

export function productionForm(kind: ProductionForm): EditorScript {
  const change = (values: Values) => {
    setFields(values);
    compute();
  };
  /** With a task comes its limit: until then, quantities are taken as they are entered. */
  const taskEvent = () => eventName(fieldNamed(fieldsOf(form().bill.groups), kind.task) ?? {});
  const isWaiting = () => {
    const event = taskEvent();
    return event !== undefined && isIncomplete(event);
  };
  let unjudged: 'sent' | 'tested' | undefined;
  const limited = (sent: Value) => {
    const limit = kind.limit();
    return readNumber(sent) > limit ? written(limit) : sent;
  };
  /** Judges the quantities that were entered before the limit was known. The results for them stand if they may. */
  const judge = () => {
    if (!unjudged) return;
    // What the server says of it needs no limit.
    const sent = unjudged === 'sent' ? limited(held('SerialNumber')) : held('SerialNumber');
    unjudged = undefined;
    const tested = held('NumTesting');
    const results = kind.test(tested, sent);
    const isTooMuch = readNumber(tested) > readNumber(sent);
    change({ SerialNumber: sent, ...(isTooMuch ? results : { QTMode: results.QTMode }) });
  };
  app.addMessageEvent<string | null>('wadetialpagesaved', (text) => void (text && kind.takeSums(text)));
  return {
    hooks: {
      productChange(groups) {
        const isByLine = String(held('QTType', groups)) === '1';
        if (kind.isOpen?.(groups) === false) showButtons([]);
        else showSaving(isByLine ? kind.lines : undefined);
      },
      updateProduct: compute,
      serialNumberchange(sent) {
        unjudged = isWaiting() ? 'sent' : undefined;
        change(kind.send(unjudged ? sent : limited(sent)));
      },
      qtNumChange(tested) {
        const sent = held('SerialNumber');
        unjudged = isWaiting() ? (unjudged ?? 'tested') : undefined;
        const isFree = unjudged && readNumber(tested) > readNumber(sent);
        change(kind.test(tested, isFree ? tested : sent));
      },
      judgeEntries(event) {
        if (event !== taskEvent()) return undefined;
        unjudged = undefined;
        return judge;
      },
      confirmSp: (choice) => void saveWithApprovers(choice as ApproverChoice),
    },
  };
}
