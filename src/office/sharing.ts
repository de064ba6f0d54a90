/** What the forms for posts and notices share: who may read them, and the text that is written there. */
import { readService } from '@/own-pages/service';
import type { InsertRequest } from '@/shell/editor-functions';
import { stored } from '@/shell/native';
import type { Field, NodeName, PageDocument } from '@/shell/page-document';
import { toPost, toShow } from '@/shell/rich-markup';

/** Who may read it, in the order of the server's options. */
export const visibilities = [
  { name: '公开', text: '所有人可见', icon: 'eye-o' },
  { name: '部分', text: '部分可见', icon: 'friends-o' },
  { name: '私密', text: '仅自己可见', icon: 'lock' },
];
export const [EVERYONE, SOME, NOBODY] = [0, 1, 2];

/** The answer of the page on which people are chosen. */
export interface ChosenPeople {
  selectData?: NodeName[] | null;
}

/** The nodes of departments and of people, in the order of the parts of a share text that name them. */
const kinds = ['w2', 'w3'];

/** The departments and the people in a share text, which stand behind its first part. */
export const sharedWith = (share: string): NodeName[] =>
  kinds.flatMap((id, place) => {
    const part = share.split('|')[place + 1] ?? '';
    return part
      .split(',')
      .filter(Boolean)
      .map((value) => ({ id, value: Number(value) }));
  });

/** A server may write 0 for a part that names nobody. */
export const isSomebody = ({ value }: NodeName): boolean => value !== 0;

export function shareText(chosen: ChosenPeople | null): string {
  const nodes = chosen?.selectData ?? [];
  const parts = kinds.map((kind) =>
    nodes
      .filter(({ id }) => id === kind)
      .map(({ value }) => value)
      .join(),
  );
  return `0|${parts.join('|')}`;
}

/** Opens the page on which people are chosen. Their window message has the given name. */
export async function choosePeople({ url }: Field, share: string, cbName: string): Promise<void> {
  const address = `${info.hosturl}/${url}`;
  const body = { model: 'bill', action: 'init', session: stored('session') };
  const answer = await readService<PageDocument>(address, body);
  const chosen = sharedWith(share);
  answer.defaultVal = chosen.map(({ value }) => value);
  answer.defaultNodes = chosen.filter(isSomebody);
  await ui.CQVMLPageHandle(answer, address, { cbName });
}

/** What the server may write before a path would make another host of it. */
const withOneSlash = (markup: string): string => markup.replace(/"\/\//g, '"/');

/** The text of an editor as it is posted. Before the editor has loaded, that is what it begins with. */
export function writtenText({ id }: { id: number }, start: InsertRequest): string {
  return withOneSlash(window.editorMap[id] ? window.getEditorContents(id) : toPost(toShow(start.html ?? '')));
}
