/**
 * The page on which a reply is written, from a template or freely, and made an entry in the schedule. New templates are
 * written on the same page.
 */
import { layoutOf, nameOf } from '@/document/bill-values';
import { fieldsOf, heldBy } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { fieldComponents } from '@/fields/components';
import { field } from '@/fields/field';
import { type FieldKinds, kindsOf } from '@/fields/field-kinds';
import { findPresent } from '@/fields/present-fields';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { frameComponents } from '@/frame/components';
import { closes, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import type { Tool } from '@/frame/tools';
import type { TopBarRecord } from '@/frame/top-bar';
import { t } from '@/shell/language';
import { mountPage } from '@/shell/page';
import type { BillRecord, Field, FieldOption, Group, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { currentWindow, windowDocument } from '@/shell/surface';
import ReplyView from './ReplyView.vue';
import { TemplateControl } from './template-control';
import TemplateField from './TemplateField.vue';

const replyKinds = kindsOf({
  'input-text': ['text', 'textbox', 'webbox', 'editor', 'nullspace'],
  'num-box': ['numberbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'link-box': ['source', 'linkbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'html-field': ['htmlfield'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radiolink', 'radio'],
  'radiobox-template': ['radiobox', 'reply'],
  'input-file': ['uploadbox', 'file'],
});

/** What a choice about the schedule is called, and the word that its options repeat. */
const switchTexts = (id?: string): [caption: string, word: string] =>
  id === 'plantype1' ? [t('生成新日程'), t('新日程')] : [t('生成日程'), t('日程')];

/** Fields of the schedule entry that say what the reply says. */
const followers = ['@title1', '@title2', '@intro2'];

export class ReplyPage {
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topbar: TopBarRecord = { topbarTitle: t('添加'), tools: [], privateBtnEvent: true };
  /** The choices whether a schedule entry is made, and which. */
  fieldIndex: Field[] = [];
  reflect: FieldKinds = replyKinds;

  pageReady(document: PageDocument): void {
    const bill = document.body.bill ?? {};
    this.qvml = document;
    this.bill = bill;
    const topbarTitle = bill.caption || t('模板添加');
    this.topbar = { topbarTitle, tools: bill.tools ?? bill.cmdbuttons ?? [], privateBtnEvent: true };
    window.document.title = topbarTitle;
    const fields = fieldsOf(bill.groups);
    this.fieldIndex = fields.filter(({ type }) => type === 'radiolink');
    for (const field of this.fieldIndex) {
      const [caption, word] = switchTexts(field.id);
      field.caption = caption;
      for (const option of field.source?.options ?? []) option.n = option.n?.split(word)[0];
    }
    for (const field of fields) {
      const { remark, caption = '' } = field;
      if (remark && caption !== t('重要指数')) field.caption = caption + remark;
    }
  }

  /** Groups about the schedule belong to an option: "plantype1_2" is there while the choice "plantype1" is 2. */
  showGroup({ id = '', visible }: Group): boolean {
    const about = this.fieldIndex.filter((field) => field.id && id.includes(field.id)).pop();
    return about ? id === `${about.id}_${about.value ?? ''}` : isSet(visible);
  }

  /** The schedule says what the reply says. While that is empty, it keeps the server's text. */
  autoInputIntro(text: string): void {
    if (!text && !this.hasReply) return;
    this.hasReply = true;
    for (const field of fieldsOf(this.bill.groups)) {
      if (followers.includes(field.id ?? '')) field.value = field.text = text;
    }
  }
  /** The reply has had a text. */
  hasReply = false;

  /** Takes the templates of a page that has added one. */
  takeTemplates(answer?: PageDocument): void {
    const options = answer?.body?.source?.options as FieldOption[] | undefined;
    const [field] = this.bill.groups?.[0]?.fields ?? [];
    if (!options || !field?.source) return;
    field.source = { ...field.source, options };
    this.autoInputIntro(String(field.value || (options[0]?.n ?? '')));
  }

  saveProblem(): string | undefined {
    const template = findPresent((control) => control instanceof TemplateControl) as TemplateControl;
    return template?.lack;
  }
  async topBarClick(tool?: Tool): Promise<void> {
    if (!tool || isBusy()) return;
    if (!maySave(Bill)) return;
    const { model, action } = this.qvml.body;
    const command = app.actionReflect[tool.cmdkey ?? ''];
    const values = this.qvml.body.bill ? Bill.NetVerGetBillCBParams() : null;
    const envelope = window.getParams(values, model, action, command);
    await runCommand({ url: window.getvirurl(tool.url), envelope, button: tool }, [
      nothingCame,
      ({ script }) => void (script && app.sendMessage('onRefreshMessage')),
      runsScript,
      async (reply) => ((await closes(reply)) ? 'ends' : undefined),
      tells,
      takesTemplates,
      opensPage,
    ]);
  }

  loadInternationalWord(word: string): string {
    return window.loadInternationalWord(word);
  }
}

/** A template was added: the page that it is for takes the templates as they are now. */
const takesTemplates: ReplyStep = ({ document, answer }) => {
  if (document.body?.model !== 'source') return undefined;
  app.sendMessage('onRefreshBillOptions', answer);
  setTimeout(() => currentWindow()?.close(), 1000);
  return 'ends';
};

/** The values first, then the layout; fields that aren't drawn are posted, too. */
function replyValues(): Map<string, unknown> {
  const { groups = [], ui } = windowDocument()?.body.bill ?? {};
  const values = new Map<string, unknown>();
  for (const field of fieldsOf(groups)) values.set(nameOf(field), heldBy(field));
  values.set('__uilayout', JSON.stringify(groups.map((group) => layoutOf(group, isVisible))));
  return values.set('__billuiinfo', JSON.stringify(ui));
}
const isVisible = ({ visible }: Field) => isSet(visible);

export function startReply(): void {
  window.__currwin = currentWindow();
  const document = windowDocument();
  if (!document) return;
  Bill.NetVerGetBillCBParams = replyValues;
  const state = new ReplyPage();
  state.pageReady(document);
  const page = mountPage(state, ReplyView, {
    ...fieldComponents,
    ...frameComponents,
    'radiobox-template': field(TemplateControl, TemplateField),
  });
  app.addMessageEvent<PageDocument>('onRefreshBillOptions', (answer) => page.takeTemplates(answer));
}
