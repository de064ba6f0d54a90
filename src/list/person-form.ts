/** The forms that hand a record to colleagues: a choice of who gets it, and a tree of the staff. */
import { markRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { editorKinds } from '@/editor/field-kinds';
import type { FieldRule } from '@/editor/form-place';
import { SmallForm } from '@/editor/small-form';
import { kindsWithout } from '@/fields/field-kinds';
import { expectClose, isBusy, runCommand } from '@/frame/commands';
import { t } from '@/shell/language';
import { leavePage } from '@/shell/leaving';
import type { FieldOption, PageDocument } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';
import PersonTree from './PersonTree.vue';
import { copyNodes, findStaffTree, type TreeNode } from './tree';

const kinds = kindsWithout(
  editorKinds,
  'autosnbox',
  'numeric',
  'changenum',
  'linkagebox',
  'datetimebox',
  'lvwindexcol',
  'serialnumberbox',
  'textlabel',
  'carouselbox',
  'sign',
  'Buttons',
  'ScanfButtonCL',
  'ScanfButtonSB',
  'bill.action.settitle({@cateid},{@title},B{@htid},B{@company})',
  'bill.action.searchaddress({@address},3,{@lng},{@lat})',
);

const rules: FieldRule[] = markRaw([{ applies: ({ group }) => group.id === 'member1_0', view: PersonTree }]);

/** The choice of the persons in the tree, among other ways to say who gets the record. */
const THESE_PERSONS = '0';

export abstract class PersonForm extends SmallForm {
  override reflect = kinds;
  override fieldRules = rules;
  tree: TreeNode[] = [];

  override start(document: PageDocument) {
    super.start(document);
    this.showTree(copyNodes(findStaffTree(document)?.nodes));
  }

  protected showTree(nodes: TreeNode[]): void {
    this.tree = nodes;
  }

  /** The way to choose persons has been tapped: the tree is there for one of the ways alone. */
  override shareChange({ n }: FieldOption) {
    const [, group] = this.bill.groups ?? [];
    if (group) group.visible = this.asksForPersons(n);
  }

  protected asksForPersons(way: string): boolean {
    return way === t('指派给以下用户');
  }

  /** The chosen persons, as they are posted. */
  protected abstract get persons(): string;

  private get values(): BillValues {
    const values = Bill.NetVerGetBillCBParams();
    return String(values.get('member1')) === THESE_PERSONS ? values.set('member2', this.persons) : values;
  }

  /** Saves, and closes the page when the server says that this was all. */
  async getResult(): Promise<void> {
    if (isBusy() || isRefused()) return;
    const url = `${this.qvml.url}&__msgid=__sys_dosave`;
    const envelope = window.getParams(this.values, 'bill', 'init');
    await runCommand({ url, envelope, button: { cmdkey: 'bill.dosave' } }, [
      ({ message }) => {
        if (message?.target !== 'close') return;
        ui.toast(message.text);
        this.tellOthers();
        expectClose(1000);
        setTimeout(() => ui.close(), 1000);
      },
    ]);
  }

  /** What other pages hear of the save. */
  protected tellOthers(): void {}

  back(): void {
    void leavePage();
  }
}
