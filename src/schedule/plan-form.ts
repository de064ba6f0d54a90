/** The forms on which plans are written and summed up. */
import { kindsOf, namedKind } from '@/fields/field-kinds';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { nothingCame } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { holdToEnd } from '@/shell/leaving';
import { stored } from '@/shell/native';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';

const summaryKinds = kindsOf({
  'input-text': ['text', 'textbox', 'htmlfield', 'editor', 'nullspace'],
  'num-box': ['numberbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'link-box': ['source', 'bill.action.seturl', 'linkbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'input-textarea': ['textarea', 'webbox'],
  'bill-field-editor': ['editorbox'],
  'radio-group': ['radioboxs', 'radio'],
});

const planKinds = {
  ...summaryKinds,
  hiddenbox: 'hidden-box',
  webbox: 'bill-field-editor',
  uploadbox: 'input-file',
  ScanfButtonBG: 'detail-buttons',
};

/** What sets the forms apart. */
interface FormStyle {
  title: string;
  /** It sums up or reviews a plan: groups have their titles, and there is no button at the foot. */
  isSummary?: boolean;
  /** What the server expects before the number of who carries the plan out. */
  beforePerson?: string;
  /** The server wants to know which button was tapped. */
  namesButton?: boolean;
}

export const planForms = {
  day: { title: '日计划', beforePerson: '||' },
  longer: { title: '周计划', namesButton: true },
  summary: { title: '日程总结和点评', isSummary: true },
} satisfies Record<string, FormStyle>;

const button = { TagName: 'BUTTON', ID: '', Name: '', InnerText: '', Value: '', Ico: 'sure' };

const TICK =
  "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%231569dc' stroke-width='2.4' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='M4 12.500l5.500 5.500L20 6.500'/%3E%3C/svg%3E";

export class PlanForm {
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topObj = { text: '', isshow: true, imgUrl: TICK, label: '' };
  reflect: typeof summaryKinds;
  dialog?: Dialog;

  constructor(readonly style: FormStyle) {
    this.reflect = style.isSummary ? summaryKinds : planKinds;
  }

  onPageLoad(): void {
    document.title = t(this.style.title);
    this.topObj.label = t('提交');
    const sent = windowDocument();
    if (sent) this.pageReady(sent);
  }

  pageReady(document: PageDocument): void {
    this.qvml = document;
    this.bill = document.body.bill ?? {};
    this.topObj.text = this.bill.caption ?? '';
  }

  componentOf(field: Field): string | undefined {
    return this.reflect[namedKind(field)];
  }

  /** The fields of the first group are posted as they are. */
  private get values(): { id?: string; val?: unknown }[] {
    const { beforePerson = '', namesButton } = this.style;
    const fields = this.bill.groups?.[0]?.fields ?? [];
    return [
      ...fields.map(({ id, value }) => ({
        id,
        val: id === 'cateid' && beforePerson ? `${beforePerson}${value ?? ''}` : value,
      })),
      { id: 'ClientHostUrl', val: `${info.hosturl}/` },
      ...(namesButton ? [{ id: '__RealDomJSON', val: JSON.stringify(button) }] : []),
    ];
  }

  async rightBtn(): Promise<void> {
    const [tool] = this.bill.tools ?? [];
    if (!tool || !this.bill.groups?.length || isBusy() || isRefused()) return;
    const envelope = { datas: this.values, model: 'bill', action: 'init', session: stored('session') };
    const command = { url: `${info.hosturl}/${tool.url}`, envelope: JSON.stringify(envelope), button: tool };
    // Who goes back at once waits for the answer, and stays to read what is wrong.
    await holdToEnd(runCommand(command, [nothingCame, closes, this.tells]));
  }

  private tells: ReplyStep = ({ message }) => {
    if (!message) return;
    this.dialog?.creatDialog({
      content: message.text,
      sureButtontxt: t('确定'),
      sureButtoncolor: '#427bf1',
    });
  };
}

/** The plan is saved: the schedule shows it, and the form closes. */
const closes: ReplyStep = ({ message }) => {
  if (message?.target !== 'close') return undefined;
  ui.close();
  app.sendMessage('refreshPlan');
  return 'ends';
};
