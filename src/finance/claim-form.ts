/** A claim for expenses: its lines as cards, what they come to, and who is paid. */
import { fieldNamed, fieldsOf, lastNamed } from '@/document/form-fields';
import { fixedDecimals, leadingNumber, withThousands } from '@/document/numbers';
import { type EditorScript, form } from '@/editor/editor-script';
import { Sum } from '@/editor/sum';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { editsLines } from './ticked-lines';

const PAYMENT = 'PaybackInfo';

const groupNamed = (name: string) => fieldNamed(form().bill.groups, name);
const fieldsNamed = (name: string) => fieldsOf(form().bill.groups).filter(({ dbname }) => dbname === name);

/** The sum of all lines: the head of the claim shows it, and the form posts it. */
function sumUp(kind: 0 | 1): string | number {
  const sum = new Sum();
  for (const { infos } of form().detailList) {
    sum.add(leadingNumber(infos.pInfos[kind ? 1 : 3]?.value) || 0);
  }
  const { header } = windowDocument() ?? {};
  if (!header || (!kind && !header.moneybit)) return sum.value;
  const total = kind ? sum.value : fixedDecimals(sum.value, header.moneybit);
  const fields = fieldsNamed(kind ? 'Num' : 'Money');
  for (const field of fields) if (field.value !== total) field.value = total;
  return kind ? total : `${fields.pop()?.fronttext ?? ''} ${total}`;
}

/** A claim without buttons for adding lines is one whose lines are chosen. */
function arrange(): void {
  const page = form();
  page.isEditModel = !fieldNamed(groupNamed('BxDetailGroup')?.fields, 'ScanfButtonBG');
  const payee = fieldNamed(groupNamed(PAYMENT)?.fields, 'PayeeType');
  if (!payee) return;
  payee.visible = false;
  Object.assign(page, { payeeTypeFie: payee });
}

/** Another kind of payee has another payee and account, and the bank is still to be chosen. */
function takePayee({ body }: PageDocument): void {
  const { layouts, newbill } = body.callback ?? {};
  if (!layouts) return;
  const renewed = newbill?.groups?.find(({ dbname }) => dbname === PAYMENT)?.fields;
  const fields = groupNamed(PAYMENT)?.fields ?? [];
  for (const bank of fields) if (bank.dbname === 'Bank') bank.value = bank.text = '';
  const layout = lastNamed(layouts, PAYMENT)?.fields ?? [];
  for (const name of ['Payee', 'BankAccount']) {
    const place = layout.map(({ dbname }) => dbname).lastIndexOf(name);
    const known = fields.findIndex(({ dbname }) => dbname === name);
    const field = lastNamed(renewed, name);
    if (field && place >= 0) fields.splice(known < 0 ? place : known, 1, field);
  }
  arrange();
}

/** What the server says about one line; a text about several isn't shown. */
function showWarning(_list: string, line: string, _sort: string, text: string): void {
  const card = String(line).includes('、') ? undefined : form().detailList[Number(line) - 1];
  if (card) card.verifyMsg = text;
}

export const claimForm = (): EditorScript => ({
  hooks: {
    ...editsLines,
    dealBxData: arrange,
    checkIsUpdateGruops: takePayee,
    BxDetailListSum: sumUp,
    numberWithCommas: withThousands,
  },
  commands: {
    'ListView.SVR_ShowCellsVerifyInfo': showWarning,
    'ListView.SVR_ShowCellsVerifyInfoAndScroll': showWarning,
  },
});
