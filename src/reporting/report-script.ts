/** What the server calls on a report that is scanned: it counts quantities, asks, and goes on with an interrupted save. */
import { fixedDecimals } from '@/document/numbers';
import { fieldNamed, fieldsOf, lastNamed } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { askAboutChoice, takeBack } from '@/editor/refused-choice';
import type { EditorScript } from '@/editor/editor-script';
import { onTap } from '@/frame/commands';
import { runScript } from '@/frame/reply-steps';
import { askInPage } from '@/frame/second-confirmation';
import { toolsHook, toolsState } from '@/production/report-tools';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { textsFirst } from './report-values';
import type { ScanReport } from './scan-report';
import { hearOfShares, wageShare } from './wage-share';

declare global {
  interface FormHooks {
    /** Shows the sums of the reports. */
    RefreshSum?(
      total: number,
      good: number,
      rework: number,
      scrap: number,
      unit: string,
      places: number,
    ): void;
    /** Decides whether materials can be loaded from the report. */
    getShowMaterialUseButton?(): void;
    /** The page on which they are loaded. */
    getButtonUrl?(template: string): string;
  }
}

const page = () => window.newApp as unknown as ScanReport;
const fields = (): Field[] => fieldsOf(page().bill.groups);
/** The fields that hold something themselves. */
const inner = (): Field[] => fields().flatMap((field) => (field.children?.length ? field.children : field));
const set = (names: string[], value: string | number, among = inner()) => {
  for (const field of among) if (names.includes(field.dbname ?? '')) field.text = field.value = value;
};

const adds = (name: string) => (amount: number, _unit: string, places: number) => {
  for (const field of inner()) {
    if (field.dbname !== name) continue;
    field.text = field.value = fixedDecimals((Number(field.value) || 0) + Number(amount), places);
  }
};

const details = ['ReworkMode', 'Reason', 'OriSeralNumber', 'BatchID'].flatMap((name) => [name, `${name}_h`]);

/** Takes out what belongs to a single report. */
export function clearReport(): void {
  set(['hgNum', 'fgNum', 'bfNum'], 0);
  const texts = [...details, 'OriSeralNumberTxt'];
  set(texts, '');
  // An entry that has stood against an answer is the default by now.
  for (const field of inner()) if (texts.includes(field.dbname ?? '')) field.defvalue = '';
}

function showSums(...sums: unknown[]): void {
  const unit = String(sums[4] ?? '');
  const places = page().qvml.header.numberbit ?? 0;
  const [total, good, rework, scrap] = sums.slice(0, 4).map((sum) => fixedDecimals(Number(sum) || 0, places));
  page().detailInfo = {
    sum: total + unit,
    hgnum: good + unit,
    fnum: rework + unit,
    bfnum: scrap + unit,
    url: '',
  };
  const names = ['topSum_Sum_H', 'topSum_Hg_H', 'topSum_Fg_H', 'topSum_Bf_H'];
  [total, good, rework, scrap].forEach((sum, place) => set([names[place]!], sum!, fields()));
}

async function asks(question: string): Promise<unknown> {
  page().isAsking = true;
  const answer = await ui.confirm(question, { title: t('温馨提示'), btns: [t('取消'), t('确认')] });
  page().isAsking = false;
  return answer;
}

async function askToStart(goesOn: unknown): Promise<void> {
  const argument = fieldNamed(fields(), 'callctrldata');
  if (argument) argument.value = goesOn === true ? 'continue' : '';
  if (goesOn === true) {
    const control = fieldNamed(fields(), 'callctrl');
    if (control) control.value = 'QuestionExecDate';
    return;
  }
  if ((await asks(t('是否现在开始生产？'))) !== 'cancel')
    return page().ask({ control: 'QuestionExecDate', isWritten: true, layout: 'none' });
  await page().ask({
    control: 'CancelQuestionExecDate',
    order: textsFirst,
    isFlat: true,
    isRowless: true,
    layout: 'none',
    before: forgetProcess,
  });
}

function forgetProcess(): void {
  set(['wpId', 'wpTitle'], '', fields());
  const flag = fieldNamed(fields(), 'showExecDateTips');
  if (flag) flag.value = 0;
  page().showHint();
}

async function askForTime(question: string, time: string, date: string): Promise<void> {
  if ((await asks(question)) === 'cancel') return;
  const children = fields().flatMap((field) => field.children ?? []);
  set(['Wtime'], time, children);
  set(['ExecDate'], date, children);
  const { saveStatus } = page();
  if (saveStatus === 1) await window.commitApply(true);
  if (saveStatus === 2) await window.save();
  if (saveStatus === 3) await window.gonext();
}

function takeShare(rule: unknown): void {
  for (const field of fields()) if (field.dbname === 'WageShareRole') Object.assign(field, wageShare(rule));
}

function findLoading(): void {
  const button = lastNamed(fields(), 'MaterialUseButton');
  const isLoaderShow = Boolean(button) && String(button!.value) !== '0';
  page().loaderButton = { isLoaderShow, url: button?.url ?? '' };
}

const loadingAddress = (template: string) =>
  fillTemplate(template, (name) => fieldNamed(fields(), name)?.value ?? '', {
    placeholders: ['@[name]'],
    url: true,
  });

const followScript = ({ body }: PageDocument) => runScript(body.callback?.scripttext);

const nothing = () => {};

const ask = (answer: string, origin: unknown) => askInPage(page().$refs, answer, origin, '去核验');

export function reportScript(): EditorScript {
  hearOfShares(takeShare);
  return {
    hooks: {
      loadScript: () => receiveScans((code) => app.sendMessage('scanBody', code)),
      confirmDialog: ask,
      listCallbackConfirm: askAboutChoice,
      listCallbackConfirmCancel: takeBack,
      RefreshSum: showSums,
      getShowMaterialUseButton: findLoading,
      getButtonUrl: loadingAddress,
      handleSaveOnce: () =>
        void onTap(() =>
          page().ask({ control: 'handleSaveOnce', isSave: true, isWritten: true, take: followScript }),
        ),
      ...toolsHook(toolsState),
    },
    commands: {
      HgAddOne: adds('hgNum'),
      FgAddOne: adds('fgNum'),
      BfAddOne: adds('bfNum'),
      RefreshSum: showSums,
      ClearNumData: clearReport,
      initTopLayout() {
        for (const field of fields()) if (field.dbname === 'setmore') field.visible = field.nshow = false;
      },
      QuestionExecDate: askToStart,
      QuestionExecDate2: askForTime,
      AfterSaveConfim() {
        ui.toast(t('保存成功'));
        ui.close();
      },
      // Scripts for other clients call these, too.
      showMachine: nothing,
      beautyLayout: nothing,
      CheckWageCanbeShareSingle: nothing,
      wTimeCalc: nothing,
      addBottomButton: nothing,
      hideMoreFields: nothing,
    },
  };
}
