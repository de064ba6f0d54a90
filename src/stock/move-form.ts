/**
 * Forms on which goods are moved between warehouses: asked for, line by line, or in sum. The form keeps a list of the
 * lines that are already chosen; whoever adds some gets it, and hands it back with theirs.
 */
import { toRaw } from 'vue';
import { fieldsOf } from '@/document/form-fields';
import { valuesToStore } from '@/document/lines-refresh';
import { Answers } from '@/editor/answers';
import { type EditorScript, form } from '@/editor/editor-script';
import { formAddress } from '@/editor/form-address';
import { FormScan } from '@/editor/form-scan';
import { bringRows, fetchLines } from '@/editor/row-adding';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';
import { isLinePage, lineHooks, takeSavedLines } from '@/editor/line-page';
import { ChosenLines, isChosenList, type LineKey } from './chosen-lines';
import { type PlaceForm, placeScans } from './place-scan';
import { StockPage } from './stock-page';

/** What differs between the forms. */
export interface MoveForm {
  /** The kind of form, which is also the message that brings scanned lines. */
  fromtype: string;
  /** The server page of the scan over the camera. */
  scanPage: string;
  /** The goods are those of a warehouse, which is chosen first. */
  hasSource: boolean;
  /** The server learns the lines before products are picked. */
  storesFirst?: boolean;
  /** What names a line in the list. */
  key: LineKey;
}

export const accurateMove: MoveForm = {
  fromtype: 'kumoveuummarybill',
  scanPage: 'KuMoveAccurateAddScan.ashx?Ck1=@[Ck1]&',
  hasSource: true,
  storesFirst: true,
  key: 'Id',
};

export const summaryMove: MoveForm = {
  fromtype: 'kumoveuummarybill',
  scanPage: 'KuMoveSummaryAddScan.ashx?Ck1=@[Ck1]&',
  hasSource: true,
  key: 'Id',
};

export const moveApplication: MoveForm = {
  fromtype: 'kumovebill',
  scanPage: 'KuMoveApplyAddScan.ashx?',
  hasSource: false,
  key: 'Row_Id',
};

/** The buttons name the kind of bill that warehouses are scanned for. */
const places: PlaceForm = { bill: 'kumove', takesKind: true };

const FOLDER = '/stock/Pages/KuMoveManage/';
const NO_SOURCE = '请选择调出仓库';
/** Brings a line that was edited on a page of its own. */
const LINE_SAVED = 'mxEditSaveTopRefreshBill';

const fill = (template: string) => formAddress(template, NO_SOURCE);

const named = (fields: Field[], name: string) => fields.filter(({ dbname }) => dbname === name);
const fieldsNamed = (name: string) => named(fieldsOf(form().bill.groups), name);

/** The warehouse that the goods are taken from. */
const source = () => fieldsNamed('Ck1').pop()?.value;

const countChosen = (total: unknown, count: unknown) =>
  Object.assign(window, { mxTotalNum: total, mxTotalCount: count });

export function moveForm(kind: MoveForm): EditorScript {
  const { fromtype, scanPage, hasSource, storesFirst } = kind;
  if (isLinePage())
    return {
      hooks: { ...lineHooks(LINE_SAVED, { namesChoices: hasSource }), ...(hasSource && placeScans(places)) },
    };

  const chosen = new ChosenLines(kind.key);
  const scan = new FormScan({
    fromtype,
    message: fromtype,
    page: '',
    runsAnswer: true,
    keepsCompany: true,
    get codePage() {
      return currentWindow()?.url || windowDocument()?.url;
    },
    codeValues: () => ({
      scanType: '0',
      ...(hasSource && { Ck1: String(source() ?? '0') }),
      listData: chosen.settle(),
    }),
    cameraPage: () => fill(`${FOLDER}${scanPage}fromtype=${fromtype}`),
    scanValues: () => valuesToStore().set('listData', chosen.settle()),
  });

  function keepList(value: string | null, staysHere?: boolean): void {
    const list = value || '[]';
    chosen.take(list);
    if (staysHere === undefined) app.sendMessage('refreshMoveListProducts', list);
  }
  const keepScanned = (value: string | null) => keepList(value, false);

  /** How many scans have ended. The list that each brings has all that was added until then. */
  let lists = 0;
  function add(addData: unknown): void {
    if (!addData) return;
    const before = lists;
    void bringRows(async () => {
      if (lists === before) await fetchLines({ addData, addType: '1' });
    });
  }
  function takeList(listData: unknown): void {
    if (!listData) return;
    void bringRows(async () => {
      await fetchLines({ listData, addType: '1' });
      lists += 1;
    });
  }

  /** While another form lies over this one, what is scanned belongs there. */
  const camera = new Answers('kumove');
  camera.take(fromtype, add);
  camera.take('sacnSavekumovebill', takeList);
  camera.take('window.UpdateScanListData', keepScanned);
  takeSavedLines(LINE_SAVED, (card) => chosen.enter(card));

  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        form().fromtype = fromtype;
        receiveScans((code) => window.getResult(code));
      },
      mesupdate(field, position = -1) {
        const card = form().details.cards[position];
        chosen.follow();
        if (field && toRaw(field) === toRaw(card?.infos.pNum)) chosen.enter(card!);
      },
      applyCommit(field) {
        if (isChosenList(field)) chosen.settle();
      },
      getResult(code) {
        if (hasSource && !String(source() ?? '')) return ui.toast(t(NO_SOURCE));
        camera.expect();
        return void scan.send(code);
      },
      getIntoScanfPage() {
        camera.expect();
        return scan.openCamera();
      },
      // That these two are there has what the server says of chosen products run.
      UpdateListData: keepList,
      SetTotalNum: countChosen,
      ...(hasSource && {
        getCk1: () => source() as string,
        ckCallback(choice: unknown, answer: unknown) {
          const { callback } = (answer as PageDocument).body;
          if ((choice as Field).dbname !== 'Ck1') return;
          window.dealListview?.(form(), callback?.newbill?.groups ?? []);
        },
        async addProductBtns(button) {
          const url = fill(button.url ?? '');
          if (url && (!storesFirst || (await scan.storeFirst()))) await form().sdSelect({ ...button, url });
        },
        ...placeScans(places),
      }),
      ...lineHooks(LINE_SAVED, { namesChoices: hasSource }),
    },
    commands: {
      AddScanfItem() {},
      UpdateListData: keepList,
      UpdateScanListData: keepScanned,
      /** The form isn't saved before these lines are in it. */
      UpdateScanAddData: add,
      SetTotalNum: countChosen,
    },
  };
}

/** The form on which an application is approved. Its lines are edited and deleted, and none are added. */
export function moveApproval(): EditorScript {
  if (!isLinePage()) takeSavedLines(LINE_SAVED);
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        form().isHideDelete = false;
      },
      ...lineHooks(LINE_SAVED, { namesChoices: true }),
      ...placeScans(places),
    },
  };
}
