/**
 * Material is requisitioned for a project, and what is left of it is returned. Both forms have their lines picked on a page
 * of its own; a line may be changed on another, which runs the same script.
 */
import { cellContent, postsAs } from '@/document/cells';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { type EditorScript, form } from '@/editor/editor-script';
import { takeLine } from '@/editor/line-page';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Cell, Field, Group, ListView } from '@/shell/page-document';
import { addPicked } from './picked-rows';
import { ProjectMaterial, SAVED_LINE } from './project-material';

export interface MaterialForm {
  /** The columns that tell the lines apart. */
  key: string[];
  /** Lines in which these are empty aren't picked. */
  needsKey?: boolean;
  /** Whether a page of this title is that of a line. */
  isLine(title: string): boolean;
  /** Says how the form is filled in and saved. */
  arrange?(page: ProjectMaterial, isLine: boolean): void;
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/** Without a button to pick lines with, the form has come with those that wait: the user ticks what is taken. */
function arrangeRequisition(page: ProjectMaterial, isLine: boolean): void {
  const picks = Boolean(fieldNamed(fieldsOf(page.bill.groups), 'ScanfButtonBG')?.children?.length);
  if (!isLine) page.isEditModel = page.isNeedEditList = !picks;
  page.hasCfmBtn = isLine || picks;
}

export const requisition: MaterialForm = {
  key: ['id', 'billtype'],
  isLine: (title) => isSame(title, t('领料明细编辑')),
  arrange: arrangeRequisition,
};

export const materialReturn: MaterialForm = {
  key: ['checkid'],
  needsKey: true,
  isLine: (title) => !title || title === t('明细编辑'),
};

/** Reads what tells a line from the others. Servers may leave gaps between the lines. */
function keyReader({ headers }: ListView, key: string[]): (row: Cell[] | null) => string {
  const places = key.map((name) => headers.findIndex(({ dbname = '' }) => isSame(dbname, name)));
  return (row) => places.map((place) => cellContent(row?.[place]).value ?? '').join(',');
}

/** Lines that the form has already aren't added again. */
function newLines({ key, needsKey }: MaterialForm, picked: Cell[][], list: ListView): Cell[][] {
  const keyOf = keyReader(list, key);
  const known = new Set((list.rows ?? []).map(keyOf));
  if (needsKey) known.add('');
  return picked.filter((row) => {
    const isNew = !known.has(keyOf(row));
    known.add(keyOf(row));
    return isNew;
  });
}

function takeSaved({ key }: MaterialForm, saved: string): void {
  const page = form() as ProjectMaterial;
  const { list, rows } = page.details;
  if (!list || !page.answers.areMine) return;
  const fields = parseJson<Group[]>(saved)?.[0]?.fields ?? [];
  const entered = new Map(fields.map((field) => [field.dbname?.toLowerCase(), field]));
  const name = key.map((column) => entered.get(column)?.value ?? '').join(',');
  const keyOf = keyReader(list, key);
  const row = rows.filter((cells) => cells && keyOf(cells) === name).pop();
  if (!row) return;
  const values: Record<string, Field['value']> = {};
  const texts: Record<string, Field['text']> = {};
  list.headers.forEach(({ dbname = '' }, place) => {
    const { value, text } = entered.get(dbname.toLowerCase()) ?? {};
    // A cell may carry more than its value.
    if (value === undefined || postsAs(row[place], value)) return;
    values[dbname] = value;
    texts[dbname] = text;
  });
  takeLine(row, values, 'all', texts);
  page.sumvUpdate();
}

export function materialScript(kind: MaterialForm): EditorScript {
  // The top bar looks for it.
  Bill.SaveMobileListItemEditPage = () => {};
  return {
    form: { page: ProjectMaterial },
    hooks: {
      loadScript() {},
      bottomBtnContrl() {
        const page = form() as ProjectMaterial;
        const isLine = kind.isLine(page.topbar.topbarTitle);
        kind.arrange?.(page, isLine);
        if (!isLine) app.addMessageEvent<string>(SAVED_LINE, (saved) => takeSaved(kind, saved));
      },
      productListViewRowAdd: (rows) =>
        void addPicked(rows, form().details, { select: (picked, list) => newLines(kind, picked, list) }),
      bill: {
        SaveMobileListItemEditPage() {
          app.sendMessage(SAVED_LINE, JSON.stringify(form().bill.groups));
          ui.close();
        },
      },
    },
  };
}
