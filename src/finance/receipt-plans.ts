/**
 * The plans that a customer's payment settles: the second step of confirming it, and the form that confirms several at
 * once. The server works out the amounts.
 */
import { plainCell } from '@/document/cells';
import { showCell } from '@/document/field-cards';
import { fieldNamed } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { type EditorScript, form } from '@/editor/editor-script';
import { removeBlock } from '@/editor/row-deleting';
import { t } from '@/shell/language';
import { currentWindow } from '@/shell/surface';
import { openCellLink } from './cell-link';
import {
  dropHiddenCharge,
  guardBack,
  rowCommands,
  showOnCard,
  tellOfChoice,
  tellOfEntry,
  tellOfField,
} from './receipt-answers';

const PLAN = '计划';
const LABEL = '@indexcol';
/** What is left of a plan, and when that is due. */
const LEFT = 'SurplusMoney';
const NEXT = 'SecondNextDate';

/** Nothing is asked about the rest of a plan that has none. */
function hideSettled(): void {
  for (const { details } of form().detailList) {
    if (!details.some(({ dbname, value }) => dbname === LEFT && Number(value) === 0)) continue;
    for (const field of details) {
      if (field.dbname === LEFT || field.dbname === NEXT) showCell(field, false).notnull = false;
    }
  }
}

function deletePlan(): void {
  const page = form();
  const { list = page.details, card } = page.delateDetailsItem;
  removeBlock(page, list, card, { dbname: LABEL }, PLAN);
}

/** The whole payment is left, with the step below this one. */
function leaveBoth(): void {
  app.sendMessage('closeCurrentUrl');
  currentWindow()?.close();
}

export const secondStep = (): EditorScript => ({
  hooks: {
    changeIndex: 0,
    updateProduct() {
      form().topbar.needConfirm = true;
    },
    backConfirm: guardBack(leaveBoth),
    dealMobilePayBackSureBatchAdd: hideSettled,
    dealSpecialLink: openCellLink,
    sureDeleteCar: deletePlan,
    changeSelectBox: (field, position) =>
      position === undefined ? tellOfField(field) : tellOfEntry(field, position),
  },
  commands: {
    ...rowCommands(),
    updateBankVisible(column: string, shown: unknown) {
      for (const cell of showOnCard(column, shown)) if (column === NEXT) cell.notnull = cell.nshow;
    },
  },
});

/** Numbers the plans. Only some accounts have charges. */
function arrangePlans(): void {
  const { details } = form();
  details.cards.forEach((card, place) => {
    const label = fieldNamed(card.details, LABEL);
    if (label) showValue(label, `${t(PLAN)}${place + 1}`);
    const charge = fieldNamed(card.details, 'SMoney');
    const isCharged = String(plainCell(details.line(card)?.get('IsOpenCharge'))) === '1';
    if (charge) dropHiddenCharge(showCell(charge, isCharged));
  });
}

export const batchForm = (): EditorScript => ({
  hooks: {
    dealMobilePayBackSureBatchAdd: arrangePlans,
    dealSpecialLink: openCellLink,
    changeCallback: tellOfChoice,
  },
  commands: { ...rowCommands(), updateBankVisible: showOnCard },
});
