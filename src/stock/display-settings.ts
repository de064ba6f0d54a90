/** What the lists of the stock show: switches that are saved as soon as they are flipped. */
import { fieldsOf } from '@/document/form-fields';
import { renewOthers } from '@/frame/commands';
import { runScript } from '@/frame/reply-steps';
import type { TopBarRecord } from '@/frame/top-bar';
import { postAndAsk } from '@/shell/consent';
import { t } from '@/shell/language';
import type { BillRecord, Field, FieldOption, PageDocument } from '@/shell/page-document';
import { tellsFailure } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';

export interface Setting {
  dbname: string;
  /** Its label, and its value when it is on. */
  option: FieldOption;
  value: Field['value'];
  visible: boolean;
}

/** Products without stock are listed; only then it matters whether those that never had any are. */
const EMPTY = 'storelist_sort1_warning';
const NEVER_STOCKED = 'storelist_warning';
/** What a save changes. Others keep the value of the document. */
const saved = [EMPTY, NEVER_STOCKED, 'storelist_sort4_warning', 'storelist_sort5'];

const isSet = (value: unknown) => String(value) === '1';

const settingOf = ({ dbname = '', source, defvalue, visible }: Field): Setting => ({
  dbname,
  option: source?.options?.[0] ?? { n: '', v: 1 },
  value: defvalue,
  visible: Boolean(visible),
});

/** What the server says against rows of a list, and against the page. */
const VERIFICATION = /(?:window\.)?(?:ListView\.)?SVR_ShowCellsVerifyInfo(?:AndScroll)?/;
const NOTICE = 'SVR_ShowCellsVerifyInfo';

export class DisplaySettings {
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topbar: TopBarRecord = { topbarTitle: '' };
  settingListArr: Setting[] = [];
  /** What the server holds. */
  private confirmed: Setting[] = [];
  private isSaving = false;
  /** Something was flipped while a save was on its way. */
  private isDue = false;

  start(): void {
    window.__currwin = currentWindow();
    window.loadScript();
    const answer = windowDocument();
    if (answer) this.pageReady(answer);
    // There are no cards to make. What a private script changes in the groups by then is posted all the same.
    const { groups = [] } = this.bill;
    const adjusted = window.getSelectProductCallback?.(groups) || groups;
    window.dealFeildAttribute?.(adjusted);
    window.LoadZdyInfo?.();
  }

  pageReady(answer: PageDocument): void {
    this.qvml = answer;
    this.bill = answer.body.bill ?? {};
    const title = this.bill.caption || this.bill.ui?.title || '';
    this.topbar.topbarTitle = document.title = title;
    if (title !== t('显示设置')) return;
    const groups = this.bill.groups?.filter(({ dbname }) => dbname === 'base');
    this.settingListArr = fieldsOf(groups)
      .flatMap((field) => (field.children?.length ? field.children : field))
      .map(settingOf);
    this.confirmed = this.states();
  }

  isOn({ value }: Setting): boolean {
    return isSet(value);
  }

  private states(): Setting[] {
    return this.settingListArr.map((setting) => ({ ...setting }));
  }

  switchClick(setting: Setting): Promise<void> {
    setting.value = this.isOn(setting) ? '0' : setting.option.v;
    if (setting.dbname === EMPTY) {
      for (const other of this.settingListArr.filter(({ dbname }) => dbname === NEVER_STOCKED)) {
        other.visible = this.isOn(setting);
        if (!other.visible) other.value = '0';
      }
    }
    return this.topBarClick();
  }

  /** Saves one state after the other. What the server doesn't take is undone. */
  async topBarClick(): Promise<void> {
    this.isDue = true;
    if (this.isSaving) return;
    this.isSaving = true;
    while (this.isDue) {
      this.isDue = false;
      const states = this.states();
      if (await this.save()) this.confirmed = states;
      else if (!this.isDue) this.settingListArr = this.confirmed.map((setting) => ({ ...setting }));
    }
    this.isSaving = false;
  }

  private async save(): Promise<boolean> {
    const values = Bill.NetVerGetBillCBParams();
    for (const { dbname, value } of this.settingListArr) {
      if (saved.includes(dbname)) values.set(dbname, value);
    }
    const { url = '' } = this.qvml;
    const envelope = window.getParams(values, 'bill', 'init', 'SysBillSave');
    const page = currentWindow();
    page?.addEventListener('close', renewOthers);
    // The user has been told of a failure by then.
    const answer = await postAndAsk<PageDocument | string | undefined>(url, envelope, {
      unguarded: true,
      loadingAnim: 0,
    }).catch(() => undefined);
    page?.removeEventListener('close', renewOthers);
    return typeof answer === 'object' && this.takeAnswer(answer, url);
  }

  /** Whether the server has taken the settings. */
  private takeAnswer(answer: PageDocument, url: string): boolean {
    const script = answer.body?.callback?.scripttext;
    if (!script) {
      void ui.CQVMLPageHandle(answer, url);
      return true;
    }
    const isRefused = VERIFICATION.test(script) || tellsFailure(script);
    // The first call is about the settings; there are no rows that others could mean.
    if (isRefused) runScript(script.replace(VERIFICATION, NOTICE));
    else app.RefreshPage('opener');
    return !isRefused;
  }
}
