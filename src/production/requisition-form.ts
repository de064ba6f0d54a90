/**
 * The form on which the material of work orders is requisitioned. Each product is a line, and its materials follow it.
 * A line may stand for several of other documents, which are seen and changed on a page of their own.
 */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { type DetailCard, DetailLine } from '@/document/detail-rows';
import { heldIn } from '@/document/entries';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { withoutNoise, withoutThousands } from '@/document/numbers';
import { stepsBeside } from '@/document/quantity-steps';
import { rowKey } from '@/document/row-key';
import { isEmpty } from '@/document/values';
import { Answers } from '@/editor/answers';
import { saveWithApprovers } from '@/editor/approver-save';
import { withDecimals } from '@/editor/card-columns';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Choice } from '@/editor/field-answers';
import { FormScan } from '@/editor/form-scan';
import { cardAt, isLinePage, lineHooks, takeLine, takeSavedLines } from '@/editor/line-page';
import { scanTask } from '@/editor/scan-posts';
import type { QuantityRecord } from '@/fields/quantity-control';
import { addressValue } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { countingButton } from './counting-button';
import { type MergedLine, mergedMessages } from './merged-messages';
import { orderPicking } from './order-picking';

/** The time in which the question of the server goes. */
const CLOSING = 200;

/** The material lines follow the quantity of their product, but for those that were typed since that has changed. */
function followProduct(position = -1, { value, isKnown }: QuantityRecord): void {
  // Whoever only taps into the quantity keeps the materials as they are.
  if (isKnown) return;
  const quantity = isEmpty(value) ? NaN : Number(value);
  if (!(quantity >= 0)) return;
  const { details } = form();
  const { cards, list, rows } = details;
  const product = cards[position];
  const places = details.places();
  const rowOf = (card?: DetailCard) => card && rows[places.get(toRaw(card)) ?? -1];
  const productRow = rowOf(product);
  const key = plainCell(productRow?.[1]) ?? position;
  details.rawCards().forEach((card, at) => {
    const row = rowOf(card);
    const line = row && new DetailLine(list!.headers, row);
    const cell = (column: string) => plainCell(line?.get(column));
    if (!line || isEmpty(cell('pid')) || String(cell('pid')) !== String(key)) return;
    const { pNum } = cards[at]!.infos;
    const steps = stepsBeside(rowKey(row), pNum.dbname ?? '', productRow ? rowKey(productRow) : '');
    if (steps === undefined) return;
    const number = (column: string) => Number(withoutThousands(cell(column))) || 0;
    const waste = Math.max(0, number('WastAge'));
    const needed = withoutNoise((quantity * number('Bl') * (100 + waste)) / 100 + steps);
    showValue(pNum, withDecimals(needed, Number(pNum.numbit) || windowDocument()?.header.numberbit));
    line.set('num1', pNum.value);
  });
}

/** The documents whose material is needed are chosen in one field and kept in another, whose event tells the server. */
function takeSources(choice: Choice): void {
  const kept = fieldNamed(form().bill.groups?.[0]?.fields, 'PoId');
  if (!kept) return;
  kept.text = kept.value = (choice.idtitle as Field['value']) ?? '';
  choice.src!.callback = kept.callback;
}

/** The link to the merged lines names them. */
function nameMerged(card: DetailCard, ids: Cell): void {
  const parts = card.showWatchDetailUrl?.split('&') ?? [];
  const place = parts.map((part) => part.includes('listIds')).lastIndexOf(true);
  if (place < 0) return;
  parts[place] = parts[place]!.replace(/[^?]*$/, () => `listIds=${addressValue(ids)}`);
  card.showWatchDetailUrl = parts.join('&');
}

/** The materials follow a product that was changed on its own page. One that was only looked at there keeps them. */
function followSaved(card: DetailCard, _values: object, quantityBefore: string): void {
  const { pNum } = card.infos;
  const value = heldIn(pNum);
  if (pNum.dbname === 'num0' && value !== quantityBefore)
    followProduct(form().details.position(card), { value });
}

/** Takes what the page of merged lines has made of them. */
function listenForMergedLines(lines: Answers): void {
  lines.take<MergedLine>(mergedMessages.saved, ({ rowIndex = -1, ...cells }) => {
    const card = takeLine(rowIndex, cells, 'values');
    if (card && !isEmpty(cells.listIds)) nameMerged(card, cells.listIds);
    form().sumvUpdate();
  });
  lines.take<number>(mergedMessages.gone, (place) => {
    const card = cardAt(place);
    if (card) form().details.remove([card]);
    form().sumvUpdate();
  });
  lines.take<number>(mergedMessages.single, (place) => {
    const card = cardAt(place);
    if (!card) return;
    card.showWatchDetailUrl = '';
    // Its quantity was locked while it stood for several lines.
    const { pNum } = card.infos;
    pNum.display = fieldNamed(form().details.list?.headers, pNum.dbname)?.display;
  });
}

/** The server asks before it saves. It knows of the consent when the same save comes again. */
async function askBeforeSaving(text: string): Promise<void> {
  const answer = await ui.confirm(text, { title: t('温馨提示'), btns: [t('取消'), t('确定')] });
  const [button] = form().bottomTools.btns;
  if (answer !== 'cancel' && button) setTimeout(() => window.btmToolsBtnEvent(button), CLOSING);
}

export function requisitionForm(): EditorScript {
  if (isLinePage()) return { hooks: lineHooks(mergedMessages.line) };

  const scan = new FormScan({
    fromtype: 'MaterialOrderbill',
    message: 'MobileManuPlanPreAdd',
    codePage: 'MobileOrdersBillScan.ashx',
    keepsCompany: true,
    scanValues: () => Bill.NetVerGetBillCBParams(),
    opensPage: true,
  });
  const button = countingButton('申请领料');
  // What was chosen for a save goes with the next ones, too.
  window.ApproveData = {};
  const lines = new Answers('requisitionedLines');
  listenForMergedLines(lines);
  takeSavedLines(mergedMessages.line, followSaved, 'entries');

  return {
    form: orderPicking,
    hooks: {
      loadScript() {
        form().answers = lines;
        scan.start(form());
        button.show();
      },
      update: button.update,
      getIntoScanfPage: () => scan.openCamera(),
      getResult: (code) => scan.takeCode(code),
      listCallback(_page, given) {
        const choice = given as Choice;
        if (choice.src?.title?.includes(t('来源单据'))) takeSources(choice);
        const told = form().listCallback(choice, true);
        // The choice brings other lines. What is scanned from now on joins these.
        void scanTask(async () => told);
      },
      clearLvwForManuPlanPre() {
        const { details, bill, bottomTools } = form();
        for (const { listview } of fieldsOf(bill.groups)) if (listview) listview.rows = [];
        details.show([]);
        if (bottomTools.info) bottomTools.info.nums = 0;
        button.update();
      },
      checkHasKuguan: () => fieldNamed(fieldsOf(form().bill.groups), 'batchourperson')?.value ?? '',
      updatelllvwByNum0: followProduct,
      confirmSp: (choice) => void saveWithApprovers(choice),
    },
    commands: {
      AddScanfItem: () => scan.showLines(),
      MobileOrderAddQuestion: askBeforeSaving,
      loadbottombtn() {},
    },
  };
}
