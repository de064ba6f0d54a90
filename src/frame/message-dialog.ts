/** The dialog in which a page asks its questions. The page gives it a text and hears the answer as an event. */
import { t } from '@/shell/language';

class DialogSettings {
  title = '';
  content = '';
  cancelButton = false;
  cancelButtontxt = t('取消');
  /** Without a colour the button has that of the page's style. */
  cancelButtoncolor = '';
  cancelButtoncname = '';
  sureButtontxt = t('确定');
  sureButtoncolor = '';
  sureButtoncname = '';
  /** What the page leaves with its question, to be read again when the user agrees. */
  urlSp = '';
  params: object = {};
}

type DialogKind = 'puretxt' | 'base' | 'describe' | 'confirm' | 'del' | 'form';

export interface DialogOptions extends Partial<DialogSettings> {
  /** Changes only what belongs to the kind; everything else stays as the last question left it. */
  type?: DialogKind;
}

/** The dialog as pages and scripts use it. */
export interface Dialog {
  creatDialog(options: DialogOptions): void;
}

/** What each kind sets. */
const kinds: Record<DialogKind, (options: DialogOptions) => Partial<MessageDialog>> = {
  puretxt: ({ content = '' }) => ({ content, contentcname: 'puretxt' }),
  base: ({ title = '' }) => ({ title }),
  describe: ({ title = '', content = '' }) => ({ title, content }),
  confirm: (options) => ({ ...kinds.describe(options), cancelButton: true }),
  del: (options) => ({ ...kinds.confirm(options), sureButtontxt: '删除', sureButtoncolor: '#ff0000' }),
  form: (options) => kinds.confirm(options),
};

let answered: Promise<unknown> = Promise.resolve();
/** Ends when the user has answered all that the dialogs of the page ask now. */
export const dialogsAreAnswered = () => answered;

export class MessageDialog extends DialogSettings implements Dialog {
  /** There is nothing to draw before the first question. */
  Ishas = false;
  isShow = false;
  type: DialogKind | '' = '';
  contentcname = '';
  /** What was typed into a dialog of the kind "form". */
  form_v = '';
  private endQuestion = () => {};

  constructor(private emit: (event: 'sure' | 'cancel') => void) {
    super();
  }

  creatDialog(options: DialogOptions): void {
    this.Ishas = this.isShow = true;
    this.endQuestion();
    answered = Promise.all([answered, new Promise<void>((end) => (this.endQuestion = end))]);
    if (options.type) {
      this.type = options.type;
      this.UpdateSettingByType(options);
      return;
    }
    const settings = new DialogSettings();
    for (const name of Object.keys(settings) as (keyof DialogSettings)[]) {
      if (options[name]) Object.assign(settings, { [name]: options[name] });
    }
    Object.assign(this, settings);
  }

  UpdateSettingByType(options: DialogOptions): void {
    if (options.type) Object.assign(this, kinds[options.type]?.(options));
  }

  leaveEvent(): void {
    this.isShow = false;
    this.emit('cancel');
    this.endQuestion();
  }

  goonEvent(): void {
    this.isShow = false;
    this.emit('sure');
    this.endQuestion();
  }
}
