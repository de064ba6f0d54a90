/** With whom a new document is shared: the choice is made on a page of its own, which answers with a window message. */
import { fieldsOf } from '@/document/form-fields';
import type { PickerAnswer } from '@/fields/picker-answers';
import { callbackOf, type LinkRecord } from '@/fields/link-address';
import { addressValue, changeParameter } from '@/shell/addresses';
import { stored } from '@/shell/native';
import type { Group } from '@/shell/page-document';

interface Reader {
  ord: string | number;
  name: string;
  /** 1 for the right to look at it, and for that to download it. */
  share1?: unknown;
  share2?: unknown;
}

const rights = ['share1', 'share2'] as const;

export function listenForReaders(): void {
  app.addMessageEvent<{ Item: string }>('returnShare', ({ Item }) =>
    takeReaders(JSON.parse(Item) as Reader[]),
  );
}

function takeReaders(readers: Reader[]): void {
  const answer: PickerAnswer = {
    selectData: readers,
    selectDataId: readers.map(({ ord }) => ord),
    selectDataName: readers.map(({ name }) => name),
    cbModel: 'shareCb',
  };
  app.sendMessage(stored('shareCbName') ?? '', answer);
  const { groups = [] } = window.newApp?.bill ?? {};
  for (const right of rights) {
    const granted = readers.filter((reader) => Number(reader[right]) === 1).map(({ ord }) => ord);
    grant(groups, right, granted.join());
  }
}

/** The page is opened again with what was chosen there. */
function grant(groups: Group[], right: string, ids: string): void {
  for (const field of fieldsOf(groups)) {
    if (field.dbname === right) field.value = field.text = ids;
    const { barevent } = (field as LinkRecord).autocomplete ?? {};
    if (field.dbname === 'share' && barevent)
      barevent.callback = changeParameter(callbackOf(field), right, addressValue(ids));
  }
}
