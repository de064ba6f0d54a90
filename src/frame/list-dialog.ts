/** Dialogs that show a list which the page hands over as a text. */
import { reactive } from 'vue';
import { useScrollLock } from '@/fields/scroll-lock';
import { parseJson } from '@/shell/json';

export interface ListDialog<Entry> {
  isShow: boolean;
  content: string;
  listData: Entry[];
  creatDialog(options: { content?: string }): void;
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
    creatDialog({ content = '' }) {
      Object.assign(dialog, { isShow: true, content, listData: read(content) });
    },
  });
  useScrollLock(() => dialog.isShow);
  return dialog;
}
