/** Gives a task of production to people and machines. The order, its process and who works on it are scanned. */
import { fieldsOf } from '@/document/form-fields';
import { takeScanned } from '@/document/seen-choices';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { postCode } from '@/editor/scan-posts';
import type { ScanWindow } from '@/editor/scan-window';
import { scannedCodes } from '@/editor/scanned-codes';
import { toolsHook } from '@/production/report-tools';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { closeOpenersCamera } from '@/shell/scanning';
import { windowDocument } from '@/shell/surface';

/** What has to be known before a field opens, and what the user reads otherwise. */
const people: [needed: string[], notice: string] = [['WAtitle', 'wpTitle'], '请先添加派工单/返工单和工序'];
const conditions: Record<string, typeof people | undefined> = {
  wpTitle: [['WAtitle'], '请先扫描派工单码/返工单码'],
  CateID: people,
  MachineID: people,
};

function mayOpen({ dbname = '' }: Field): boolean {
  const [needed, notice] = conditions[dbname] ?? [[], ''];
  // A form without such a field does without it.
  const isMissing = fieldsOf(form().bill.groups).some(
    (field) => needed.includes(field.dbname ?? '') && isEmpty(field.value),
  );
  if (isMissing) ui.toast(t(notice));
  return !isMissing;
}

async function post(code: string): Promise<void> {
  const callback = await postCode(windowDocument()?.url ?? '', code, { scanType: '0' });
  if (callback?.newbill?.groups) takeScanned(() => window.dealPageData(callback));
}

export function taskAllocation(): EditorScript {
  const codes = scannedCodes(post);
  return {
    hooks: {
      loadScript() {
        const page = form() as ScanWindow;
        page.isBottomDoubleBtns = true;
        newApp!.showsUnitTitles = true;
        page.doubleButtons = [t('保存'), t('保存并继续分配')];
        if (page.isPDA) page.topScanDesc = t('请按两侧快捷键或者中间键扫码分配');
        receiveScans((code) => window.getResult(code));
      },
      getResult(code) {
        if (!code) return;
        // Nothing is counted here: who scans a code again is trying again.
        codes.letGo(code);
        const isShown = (form() as ScanWindow).formIsShown();
        const sent = codes.send(code, undefined, isShown);
        // A save that was tapped before doesn't wait for the code.
        const hold = () => codes.holdForm(sent);
        isShown.then(hold, hold);
      },
      linkboxFieldsNotNull: mayOpen,
      ...toolsHook(),
      updateBottomButtonsVisible() {
        const page = form() as ScanWindow;
        const group = page.bill.groups?.find(({ dbname }) => dbname === 'TaskAllocationGroup');
        if (group) page.isShowBottomDoubleBtns = group.visible === true;
      },
      barcodeIosClose() {
        if (info.IsIOS()) closeOpenersCamera();
      },
    },
  };
}
