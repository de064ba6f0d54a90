/** The layer in which approvers are chosen, or a question is answered, before the server ends a command. */
import { withValues } from '@/shell/envelope';
import { phrase, t } from '@/shell/language';
import { doesWithoutCodes, lacksCodes } from '@/shell/leaving';
import type { FieldOption } from '@/shell/page-document';
import type { ApproverRecord } from './approvers';
import { holdTaps, isBusy } from './commands';

export interface ApproverChoice {
  selectData: FieldOption[];
  selectId: FieldOption['v'][];
  selectName: string[];
  datas: ApproverRecord;
}

/** Fields of the server's sheet that go with a choice. */
const companions = ['savetype', 'ApproveType', 'newApprovers'];

export class ApproverLayer {
  /** The chosen options, in the order in which they were chosen. */
  selectData: FieldOption[] = [];

  constructor(
    private readonly props: { datas: ApproverRecord; show?: boolean },
    private readonly emit: (event: 'spconfirm' | 'spclose', choice?: ApproverChoice) => void,
  ) {}

  get list(): FieldOption[] {
    return this.props.datas.source?.options ?? [];
  }
  get isQuestion(): boolean {
    return this.props.datas.model === 'tips-confirm';
  }
  /** All who are listed take part. */
  get isJoint(): boolean {
    return this.props.datas.dbname === 'meetingApprove';
  }
  /** The boxes are locked, also the one for all. A tap on a name counts all the same. */
  get isLocked(): boolean {
    return this.props.datas.display === 'disabled';
  }

  isChosen({ v }: FieldOption): boolean {
    return this.selectData.some((option) => option.v === v);
  }

  /** What was chosen before stays chosen where the new record offers it. */
  takeRecord(): void {
    const kept = this.selectData.filter(({ v }) => this.list.some((option) => option.v === v));
    if (this.isJoint) this.selectData = [...this.list];
    else this.selectData = this.props.datas.isRadio ? kept.slice(0, 1) : kept;
  }

  checkItem(option: FieldOption): void {
    if (this.isJoint) return;
    if (this.props.datas.isRadio) this.selectData = [option];
    else if (this.isChosen(option)) this.selectData = this.selectData.filter(({ v }) => v !== option.v);
    else this.selectData.push(option);
  }

  checkAll(isWanted: boolean): void {
    if (!this.isLocked) this.selectData = isWanted ? [...this.list] : [];
  }

  async confirm(): Promise<void> {
    const { datas, show } = this.props;
    // While it goes from the screen, its buttons can still be hit.
    if (isBusy() || show === false) return;
    if (!this.selectData.length && !this.isQuestion) {
      ui.toast(phrase(t('请选择'), datas.title || t('审批人员')));
      return;
    }
    // Codes that were scanned since aren't in what the server has got.
    if (lacksCodes('post') && !(await holdTaps(() => doesWithoutCodes('post')))) return;
    const { url = '', params } = datas;
    if (params && !url.includes('MobileManuPlanPreAdd.ashx')) {
      const isTaken = await holdTaps(() => window.layerConfirm(url, withValues(params, this.values())));
      // Confirmed once more, the command would be posted again.
      if (isTaken) this.cancel();
    } else {
      const selectId = this.selectData.map(({ v }) => v);
      const selectName = this.selectData.map(({ n }) => n);
      this.emit('spconfirm', { selectData: this.selectData, selectId, selectName, datas });
    }
  }

  private values(): [name: string | undefined, value: unknown][] {
    const choice = this.selectData.map(({ v }) => v).join(',');
    const fields = window.newApp?.newApproversDatas ?? [];
    return [
      [this.props.datas.dbname, choice],
      ...fields.flatMap(({ dbname, value }): [string, unknown][] =>
        dbname && companions.includes(dbname) ? [[dbname, value]] : [],
      ),
    ];
  }

  cancel(): void {
    this.emit('spclose');
  }
}
