/**
 * A line on a page of its own. What is saved there goes back to the form as a window message; the server learns it from
 * there. Both pages run the same private script.
 */
import { nameOf } from '@/document/bill-values';
import { type DetailCard, DetailLine } from '@/document/detail-rows';
import { heldIn, takeEditedLine } from '@/document/entries';
import { fieldNamed, fieldsOf, optionOf } from '@/document/form-fields';
import { noteQuantity } from '@/document/quantity-steps';
import { rowKey } from '@/document/row-key';
import { isEmpty } from '@/document/values';
import { parseJson } from '@/shell/json';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import { form } from './editor-script';

/** What a line holds, by the names of its columns. */
export type LineValues = Record<string, unknown>;

export interface SavedLine extends LineValues {
  rowIndex?: number;
  /** The web view of the form that the line belongs to: another one may be open below it. */
  formView?: string;
  /** The names of what was chosen. */
  texts?: LineValues;
}

/** Where the line stands on the form that has opened its page. */
export const linePlace = () =>
  (windowDocument() as (PageDocument & { rowIndex?: number }) | undefined)?.rowIndex;

/** Whether the script runs on the page of a line. */
export const isLinePage = () => linePlace() !== undefined;

const content = ({ value, text }: Field) => (isEmpty(value) ? text : value);

/** How a line is handed back. */
interface LineSaving {
  /** The name of what was chosen goes into the row, too. */
  namesChoices?: boolean;
  /** Of several fields with the same name, the first one counts instead of the last. */
  takesFirst?: boolean;
}

/** The save button of a line. */
export function lineHooks(
  message: string,
  { namesChoices, takesFirst }: LineSaving = {},
): { productfinish(): void } {
  const written = fieldsOf(windowDocument()?.body.bill?.groups);
  const filled = new Set(written.filter((field) => !isEmpty(content(field))).map(nameOf));

  const valueOf = (field: Field) => {
    if (field.listview) return Bill.GetLvwData(field.listview);
    const { text, value } = field;
    return namesChoices && field.uitype === 'linkbox' ? JSON.stringify({ text, value }) : content(field);
  };

  return {
    productfinish() {
      const texts: LineValues = {};
      const formView = currentWindow()?.opener()?.__uuid__;
      const line: SavedLine = { rowIndex: linePlace(), formView, texts };
      for (const field of fieldsOf(form().bill.groups)) {
        const name = nameOf(field);
        if (takesFirst && name in line && !field.listview) continue;
        // What was and is empty here may only be unknown to this page.
        if (!field.listview && !filled.has(name) && isEmpty(content(field))) continue;
        line[name] = valueOf(field) ?? '';
        if (field.uitype === 'linkbox') texts[name] = field.text ?? '';
      }
      app.sendMessage(message, line);
      ui.close();
    },
  };
}

/**
 * What a form takes of a saved line: all that it says; only what it has a value for; that and the texts that were
 * cleared; or a row of its own, in which what the line doesn't have is empty. The card of such a row keeps its quantity
 * until there is another one.
 */
export type LineTaking = 'all' | 'values' | 'entries' | 'row';

/** Hears of the lines of this form that are saved on their own pages. */
export function hearOfLines(message: string, take: (line: SavedLine) => void): void {
  app.addMessageEvent<SavedLine | null>(message, (line) => {
    const { formView, ...saved }: SavedLine = line ?? {};
    const isMine = formView ? formView === currentWindow()?.__uuid__ : form().answers?.areMine !== false;
    if (line && isMine) take(saved);
  });
}

/** The card of the row that stood at a place of the form. */
export function cardAt(place: number): DetailCard | undefined {
  const { details } = form();
  const row = details.rows[form().placeNow(place)];
  return row && details.cards[details.position(rowKey(row))];
}

/**
 * Takes saved lines into the form. Columns that the page of the line doesn't have stay as they are; `read` may change what
 * has come before it is taken. `taken` learns which quantity the card has held before.
 */
export function takeSavedLines(
  message: string,
  taken?: (card: DetailCard, values: LineValues, quantityBefore: string) => void,
  taking: LineTaking = 'all',
  read = (values: LineValues) => values,
): void {
  hearOfLines(message, ({ rowIndex = -1, texts, ...sent }) => {
    const values = read(sent);
    const quantityBefore = heldIn(cardAt(rowIndex)?.infos.pNum);
    // What others leave empty was never shown to the user.
    const card = takeLine(rowIndex, values, taking === 'entries' && !texts ? 'values' : taking, texts);
    if (!card) return;
    taken?.(card, values, quantityBefore);
    form().sumvUpdate();
  });
}

/** Writes values into a row, or the one that stood at a place of the form, and into its card. */
export function takeLine(
  line: number | Cell[],
  given: LineValues,
  taking: LineTaking = 'all',
  texts: LineValues = {},
): DetailCard | undefined {
  const { details } = form();
  const { list, rows } = details;
  const row = typeof line === 'number' ? rows[form().placeNow(line)] : line;
  if (!list || !row) return undefined;
  const card = details.cards[details.position(rowKey(row))];
  const { dbname: quantity = '' } = card?.infos.pNum ?? {};
  const isNumber = (name: string) =>
    name === quantity || Bill.isSupportFormatNumber(fieldNamed(list.headers, name) ?? {});
  const values: LineValues = {};
  for (const name of Object.keys(given)) {
    const isLeftOut = taking === 'values' || (taking === 'entries' && isNumber(name));
    if (!isLeftOut || !isEmpty(given[name])) values[name] = given[name];
  }
  const cells = new DetailLine(list.headers, row);
  if (taking === 'row')
    for (const { dbname = '' } of list.headers) if (!(dbname in values)) cells.set(dbname, '');
  for (const name of Object.keys(values)) cells.set(name, values[name] as Cell);
  if (taking === 'row' && isEmpty(values[quantity])) delete values[quantity];
  if (!card) return undefined;
  // The same number written again is no entry.
  const isEntered = quantity in values && Number(values[quantity]) !== Number(card.infos.pNum.value);
  if (isEntered) noteQuantity(rowKey(row), quantity);
  takeEditedLine(details, rowKey(row), () => showLine(card, values, texts));
  return card;
}

function showLine({ infos, details }: DetailCard, values: LineValues, texts: LineValues): void {
  const { pNum, pInfos } = infos;
  for (const field of [pNum, ...details, ...pInfos]) {
    const { dbname = '' } = field;
    if (!(dbname in values)) continue;
    const { value, text } = choice(field, values[dbname], texts[dbname]);
    // Lines that are only read show their value.
    Object.assign(field, pInfos.includes(field) ? { value: text, text: value } : { value, text });
  }
}

/** What a field holds, and what it shows of that. */
function choice({ uitype, source }: Field, value: unknown, text = value): { value: unknown; text: unknown } {
  if (uitype === 'linkbox') {
    const link = parseJson<{ value: unknown; text: unknown } | null>(value);
    return link && typeof link === 'object' ? { value: link.value, text: link.text } : { value, text };
  }
  const option = uitype === 'selectbox' && optionOf(source, value);
  return { value, text: option ? option.n : text };
}
