/** What makes the document editor the form on which ordered goods are received. */
import { toRaw } from 'vue';
import { fieldsOf } from '@/document/form-fields';
import { type EditorScript, form } from '@/editor/editor-script';
import { formAddress } from '@/editor/form-address';
import { FormScan } from '@/editor/form-scan';
import { lineChoice } from '@/editor/line-choice';
import type { AddRecord } from '@/editor/row-adding';
import { tellText } from '@/editor/field-answers';
import { savingBar } from '@/frame/bottom-bar';
import { clone } from '@/shell/clone';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { type OrderedLine, orderedLines } from './ordered-lines';
import { PurchaseForm } from './purchase-form';

/** Each supplier has a page of its own that takes codes. */
const SCAN_PAGE = '/SYSN/uview/buy/shouhuo/MobileGoodsScan.ashx?GYS=@[gys]';

const fill = (template: string) => formAddress(template, '请选择关联供应商');

function scanUrl(): string | undefined {
  const address = fill(SCAN_PAGE);
  return address && window.getvirurl(address);
}

const mayScan = () =>
  !fieldsOf(windowDocument()?.body.bill?.groups).some(
    ({ dbname, formathtml }) => dbname === 'ScanfButtonBG' && formathtml === '<div>hidden</div>',
  );

export function receiptForm(): EditorScript {
  /** Where the last code went. */
  let address = '';
  const scan = new FormScan({
    fromtype: 'shouhuobill',
    message: 'shouhuobillscan',
    page: '',
    get codePage() {
      return address;
    },
    codeValues: () => ({ scanType: '0' }),
  });
  const choice = lineChoice<OrderedLine>(orderedLines);

  /** The page that is opened next works on the lines that the server knows. */
  const isReady = async () => !form().detailList.length || scan.storeFirst();

  async function pickLines(record?: AddRecord): Promise<void> {
    const url = fill((record as Field | undefined)?.htmlattrs ?? '');
    if (url && (await isReady())) await form().sdSelect({ ...record, url } as AddRecord);
  }

  async function openCamera(): Promise<void> {
    const url = scanUrl();
    if (!url || !(await isReady())) return;
    const document = clone(toRaw(form().qvml));
    window.getIntoScanfPage({ ...document, url, cbName: form().editCbName });
  }

  return {
    form: { page: PurchaseForm },
    hooks: {
      loadScript() {
        if (mayScan()) scan.start(form());
        else scan.follow(form());
        form().bottomTools = savingBar('确认收货', { nums: '0', price: 0 });
      },
      // The bar shows no amount while these are there.
      update() {},
      hidePrice() {},
      /** A form without lines belongs to no order, whose name it has. */
      deleteMxUpdate() {
        if (form().detailList.length) return;
        const titles = fieldsOf(form().bill.groups).filter(({ dbname }) => dbname === 'Title');
        for (const title of titles) title.text = title.value = '';
      },
      mxFildCallback(picked, position) {
        const { dbname = '', value } = picked as Field;
        const { details } = form();
        const card = details.cards[position];
        if (card) details.set(card, dbname, value);
      },
      changeCallbackEvent: tellText,
      getResult(code) {
        const url = scanUrl();
        if (!url) return;
        address = url;
        void scan.takeCode(code);
      },
      addProductDetails: (record) => void pickLines(record),
      scanAddProductDetails: () => void openCamera(),
      checkBoxSelect: (isTicked) => choice.tickAll(isTicked),
      confirmSelect() {
        const url = scanUrl();
        if (url) void choice.confirm(url, (post) => scan.choose(post));
      },
      closeMxDialog: () => choice.close(),
    },
    commands: {
      AddScanfItem(lines?: OrderedLine[] | null) {
        if (lines?.length) return choice.ask(lines);
        if (lines) choice.close();
        scan.showLines();
      },
    },
  };
}
