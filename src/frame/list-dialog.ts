/** Dialogs that show a list which the page hands over as a text. */
import { reactive } from 'vue';
import { noteQuestion } from '@/shell/dialogs';
import { parseJson } from '@/shell/json';

export interface ListDialog<Entry> {
  isShow: boolean;
  content: string;
  listData: Entry[];
  creatDialog(options: { content?: string | null }): void;
  endQuestion(): void;
}

/** The entries of a text that is JSON; none of any other. */
export function entriesOf<Entry>(content: string): Entry[] {
  const entries = parseJson<Entry[]>(content);
  return Array.isArray(entries) ? entries : [];
}

export function useListDialog<Entry>(read: (content: string) => Entry[]): ListDialog<Entry> {
  const dialog: ListDialog<Entry> = reactive({
    isShow: false,
    content: '',
    listData: [],
    creatDialog(options) {
      const content = String(options.content ?? '');
      dialog.endQuestion();
      Object.assign(dialog, { isShow: true, content, listData: read(content), endQuestion: noteQuestion() });
    },
    endQuestion() {},
  });
  return dialog;
}
