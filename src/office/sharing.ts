/** What the forms for posts and notices share: who may read them, and the text that is written there. */
import { readService } from '@/own-pages/service';
import type { InsertRequest } from '@/shell/editor-functions';
import { stored } from '@/shell/native';
import type { Field, PageDocument } from '@/shell/page-document';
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
  selectData?: { id?: string; value: string | number }[] | null;
}

/** The departments and the people in a share text, which stand behind its first part. */
export const sharedWith = (share: string): number[] =>
  share.split('|').slice(1, 3).join().split(',').filter(Boolean).map(Number);

export function shareText(chosen: ChosenPeople | null): string {
  const ids = (kind: string) =>
    (chosen?.selectData ?? []).filter(({ id }) => id === kind).map(({ value }) => value);
  return `0|${ids('w2').join()}|${ids('w3').join()}`;
}

/** Opens the page on which people are chosen. Their window message has the given name. */
export async function choosePeople({ url }: Field, share: string, cbName: string): Promise<void> {
  const address = `${info.hosturl}/${url}`;
  const body = { model: 'bill', action: 'init', session: stored('session') };
  const answer = await readService<PageDocument>(address, body);
  answer.defaultVal = sharedWith(share);
  await ui.CQVMLPageHandle(answer, address, { cbName });
}

/** What the server may write before a path would make another host of it. */
const withOneSlash = (markup: string): string => markup.replace(/"\/\//g, '"/');

/** The text of an editor as it is posted. Before the editor has loaded, that is what it begins with. */
export function writtenText({ id }: { id: number }, start: InsertRequest): string {
  return withOneSlash(window.editorMap[id] ? window.getEditorContents(id) : toPost(toShow(start.html ?? '')));
}
