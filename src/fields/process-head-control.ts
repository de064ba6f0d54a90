/** The head of a process, or of one of its tasks, on a production report. */
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { NoneControl } from './none-control';

export class ProcessHeadControl extends NoneControl {
  private holds(word: string): boolean {
    return String(this.datas.value ?? '').includes(t(word));
  }

  private offers(command: string): boolean {
    return Boolean(this.datas.script?.includes(command));
  }

  private get isTaskNumber(): boolean {
    return ['任务编号', 'Task No.'].includes(this.datas.title ?? '');
  }

  get isProductDetail(): boolean {
    return false;
  }

  get shownText(): Field['text'] {
    return this.isTaskNumber ? this.datas.title : this.datas.text;
  }

  get detail(): Field['text'] {
    return this.isTaskNumber ? this.datas.text : '';
  }

  get leadsDown(): boolean {
    return String(this.datas.text ?? '').includes(t('工序'));
  }

  get canAdd(): boolean {
    return this.holds('工序') && this.offers('window.InsertRow');
  }

  get canDelete(): boolean {
    const { dbname, value } = this.datas;
    if (dbname === 'TaskSn') return true;
    const isKept = this.holds('任务') && !this.holds('工序') && !this.offers('window.TaskDeleteRow');
    return !isEmpty(value) && !isKept;
  }

  get canEdit(): boolean {
    return false;
  }
}
