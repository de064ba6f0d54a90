/** The form on which a document of the company is filed. */
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { askForFields, fieldEvent, tellServer } from '@/document/questions';
import { isEmpty } from '@/document/values';
import { olderEvent } from '@/editor/field-answers';
import { takeDefault } from '@/editor/field-defaults';
import { formEvents } from '@/editor/field-events';
import { editorRules } from '@/editor/field-rules';
import type { FootButton } from '@/editor/save-buttons';
import { SmallForm } from '@/editor/small-form';
import { namedKind, sheetKinds } from '@/fields/field-kinds';
import { approversOf, showApprovers } from '@/frame/approvers';
import { type Command, mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { closesTelling, nothingCame, runScript, tells } from '@/frame/reply-steps';
import { withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import { store } from '@/shell/native';
import type { Field, GroupLayout, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { hideFields } from './document-fields';

const LINES = 'ScanfButtonBG';

const runsScript: ReplyStep = ({ script }) => {
  if (!script) return undefined;
  app.sendMessage('onRefreshMessage');
  runScript(script);
  return 'ends';
};

/** Somebody has to approve the document: the user says who. */
const asksForApprovers: ReplyStep = ({ document, layers: [layer], command }) => {
  if (layer) showApprovers(approversOf(layer), command);
  return document.body?.callback?.newbill?.layers ? 'ends' : undefined;
};

const closing = closesTelling(() => {
  app.sendMessage('onRefreshMessage');
  app.RefreshPage();
});
const closes: ReplyStep = (reply) => (closing(reply) ? 'ends' : undefined);

const steps: ReplyStep[] = [nothingCame, runsScript, asksForApprovers, closes, tells];

export class DocumentForm extends SmallForm {
  override reflect = { ...sheetKinds, labelbox: 'label-box', [LINES]: 'detail-buttons' };
  override kindOf = (field: Field) => (field.dbname === LINES ? LINES : namedKind(field));
  override fieldRules = editorRules;
  override formEvents = { ...formEvents, fieldscallback: 'fieldsCallback' };
  btnSave = '';

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.showGroups();
    // What the page is called stands above it already.
    const [first] = this.bill.groups ?? [];
    if (first) first.ui = { ...first.ui, titlebarvisible: 0 };
    this.btnSave = t('保存');
    this.initDataExchange();
    void this.requestMoreData(1).catch(console.warn);
  }
  initDataExchange() {
    fieldsOf(this.bill.groups).forEach(takeDefault);
  }

  override get saveButtons(): FootButton[] {
    return [{ text: this.btnSave, run: () => void this.publish() }];
  }

  // What the server changes

  /** On this form, groups are seen unless the server hides them. */
  private showGroups() {
    for (const group of this.bill.groups ?? []) group.visible ??= true;
  }

  requestMoreData(ismore: number) {
    return askForFields(ismore, (layouts) => this.updateBillDatasUi(layouts));
  }

  override updateBillDatasUi(layouts?: GroupLayout[] | null) {
    if (!layouts?.length) return;
    super.updateBillDatasUi(layouts);
    const { groups = [] } = this.bill;
    hideFields(groups);
    for (const field of fieldsOf(groups)) if (field.dbname === 'filecategory') field.uitype = 'labelbox';
  }

  /** A label has been tapped, which may concern the rest of the form. */
  async fieldsCallback(field: Field) {
    const event = field.action ? field.action.split(':')[1] : eventName(field);
    if (!event) return;
    await tellServer(field.action ? olderEvent(event) : fieldEvent(event), (answer) => {
      if (typeof answer !== 'object') return;
      const script = answer.body?.callback?.scripttext;
      if (script?.includes('ui.Redirect')) runScript(script);
      else this.updateBillDatasToDatas(answer);
    });
  }

  override updateBillDatasToDatas(answer: PageDocument) {
    const { callback, bill } = answer.body ?? {};
    const layouts = callback?.layouts?.filter(({ deleted }) => !deleted);
    super.updateBillDatasToDatas(
      layouts ? { ...answer, body: { ...answer.body, callback: { ...callback, layouts } } } : answer,
    );
    this.showGroups();
    // The layout has the last word on what is seen of them.
    this.updateBillDatasUi(layouts ?? bill?.groups);
    const renewed = fieldsOf(callback ? callback.newbill?.groups : bill?.groups);
    if (renewed.some(({ dbname, text }) => dbname === 'share' && isEmpty(text)))
      store('checkedShareData', '');
  }

  // Saving

  async publish() {
    if ((await mayPost()) && maySave()) await runCommand(this.saveCommand, steps);
  }

  private get saveCommand(): Command {
    const { url, openurl, caption } = this.bill;
    const values = Bill.NetVerGetBillCBParams();
    const address = window.getvirurl(url || openurl);
    const { model, action } = this.qvml.body;
    const isRead = caption?.includes(t('详情'));
    return {
      url: isEmpty(values.get('fileupload')) ? address : withParameter(address, 'resulttype=json'),
      envelope: window.getParams(isRead ? null : values, model, action, 'SysBillSave'),
      button: {},
    };
  }
}
