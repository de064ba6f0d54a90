/** Colleagues who may see a post or a notice, and those who have read it. */
import { plainEnvelope } from '@/frame/plain-envelope';
import { readService, refuseAnswer } from '@/own-pages/service';
import { applicationRoot } from '@/shell/addresses';

export interface Person {
  /** Where the portrait lies, below an address that the page knows. */
  HeadPortrait?: string | null;
  Name?: string | null;
  Position?: string | null;
  ReadTime?: string | null;
}

/** What pages call of the sheet with the readers. */
export interface ReadersSheetMethods {
  showBar(readList: Person[], unReadList: Person[], imgUrl: string, topTitle: string): void;
  hideBar(): void;
}

/** What is read, by the name of its services. */
type Kind = 'interaction' | 'notice';

const ask = <Answer extends object>(kind: Kind, service: string, ord: unknown) =>
  readService<Answer>(
    `${applicationRoot()}sysn/json/officeManage/${kind}/${service}.ashx`,
    plainEnvelope({ ord }),
  );

/** Shows who has read it, when the server has said so. */
export async function showReaders(
  sheet: ReadersSheetMethods | undefined,
  kind: Kind,
  ord: unknown,
  title: string,
): Promise<void> {
  const answer = await ask<{ ReadList?: Person[] | null; UnReadList?: Person[] | null }>(
    kind,
    'ListOfPeopleRead',
    ord,
  );
  const { ReadList, UnReadList } = answer;
  if (ReadList === undefined && UnReadList === undefined) refuseAnswer(answer);
  sheet?.showBar(ReadList ?? [], UnReadList ?? [], applicationRoot(), title);
}

/** Those who may see what isn't there for all. */
export async function fetchVisiblePeople(kind: Kind, ord: unknown): Promise<Person[]> {
  const people = await ask<Person[]>(kind, 'ListOfVisiblePersonnel', ord);
  return Array.isArray(people) ? people : refuseAnswer(people);
}
