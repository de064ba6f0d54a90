/** The dialog for a sheet or panel of the server that asks for consent together with a few fields. */
import { t } from '@/shell/language';
import type { Field, Group, ToolButton } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';

/** A sheet (`title` and `commandbuttons`) or a panel (`caption` and `tools`). The first button cancels. */
export interface SecondaryRecord {
  title?: string;
  caption?: string;
  groups?: Group[];
  commandbuttons?: ToolButton[];
  tools?: ToolButton[];
}

type Emit = (event: 'sure' | 'cancel', button?: ToolButton) => void;

export class SecondaryDialog {
  datas: SecondaryRecord = {};
  isShow = false;
  cancelButtontxt = t('取消');
  sureButtontxt = t('确定');

  constructor(private emit: Emit) {}

  get fields(): Field[] {
    return this.datas.groups?.[0]?.fields ?? [];
  }

  private get buttons(): ToolButton[] {
    const { tools, commandbuttons = [] } = this.datas;
    return tools?.length ? tools : commandbuttons;
  }

  creatDialog(record: SecondaryRecord): void {
    this.datas = record;
    this.isShow = true;
    if (record.tools?.length) record.title = record.caption;
    const [cancel, sure] = this.buttons.map(({ title, caption }) =>
      record.tools?.length ? caption || title : title || caption,
    );
    if (cancel) this.cancelButtontxt = cancel;
    if (sure) this.sureButtontxt = sure;
  }

  leaveEvent(): void {
    this.isShow = false;
    this.emit('cancel', this.buttons[0]);
  }

  goonEvent(): void {
    if (isRefused()) return;
    this.isShow = false;
    this.emit('sure', this.buttons[1]);
  }
}
