/** Layout commands: the answer to a change may reshape the form by commands in its header message. */
import type { Group, PageDocument } from '@/shell/page-document';
import { type Named, idOrDbname } from './answer-merge';

declare global {
  interface BillMembers {
    /** The groups after all commands of an answer. */
    FieldUpdate(answer: PageDocument, groups: Group[]): Group[];
    /** Removes the fields whose name contains the pattern. */
    DeleteFields(pattern: string, groups: Group[]): void;
    /** The groups with an answer's field put before the anchor field. */
    InsertFieldsBefore(name: string, anchor: string, answer: PageDocument, groups: Group[]): Group[];
    /** Removes the groups whose name contains one of the patterns. */
    DeleteGroups(patterns: string, groups: Group[]): void;
    /** Puts an answer's group before the anchor group; without an anchor, all those named at the end. */
    InsertGroupsBefore(names: string, anchor: string, answer: PageDocument, groups: Group[]): void;
  }
}

const PREFIX = 'BillRefreshCmd:';

/** The groups as the server made them anew. */
function renewedGroups({ body }: PageDocument): Group[] {
  return (body.callback ? body.callback.newbill?.groups : body.bill?.groups) ?? [];
}

/** Reads patterns like "price*". Only "*" alone stands for every name, an empty pattern for none. */
function matcher(...patterns: string[]): (record: Named) => boolean {
  const parts = patterns.filter((pattern) => pattern.trim()).map((pattern) => pattern.replace(/\*/g, ''));
  return ({ dbname, id }) => parts.some((part) => (dbname || id || '').includes(part));
}

export const layoutMembers = {
  FieldUpdate(answer, groups) {
    const message = answer.header.message ?? '';
    if (!message.includes(PREFIX)) return groups;
    let form = groups.map((group) => ({ ...group }));
    for (const command of message.split(PREFIX).join('').split('|||')) {
      const [kind, first = '', second = '', third = ''] = command.split('::');
      if (kind === 'deleteFields') Bill.DeleteFields(first, form);
      else if (kind === 'insertFieldsBefore') form = Bill.InsertFieldsBefore(second, third, answer, form);
      else if (kind === 'deleteGroups') Bill.DeleteGroups(first, form);
      else if (kind === 'insertGroupsBefore') Bill.InsertGroupsBefore(first, second, answer, form);
    }
    return form;
  },

  DeleteFields(pattern, groups) {
    const matches = matcher(pattern);
    for (const group of groups) group.fields = group.fields.filter((field) => !matches(field));
  },

  InsertFieldsBefore(name, anchor, answer, groups) {
    const form = groups.map((group) => ({ ...group, fields: [...group.fields] }));
    for (const [g, renewed] of renewedGroups(answer).entries()) {
      const added = renewed.fields?.find((field) => idOrDbname(field) === name);
      const place = form[g]?.fields.findIndex((field) => idOrDbname(field) === anchor) ?? -1;
      if (!added || place < 0) continue;
      form[g]!.fields.splice(place, 0, added);
      break;
    }
    return form;
  },

  DeleteGroups(patterns, groups) {
    const matches = matcher(...patterns.split(';'));
    groups.splice(0, groups.length, ...groups.filter((group) => !matches(group)));
  },

  InsertGroupsBefore(names, anchor, answer, groups) {
    const renewed = renewedGroups(answer);
    if (!anchor) {
      const wanted = names.split(';').filter(Boolean);
      groups.push(...renewed.filter((group) => wanted.includes(idOrDbname(group) ?? '')));
      return;
    }
    const added = renewed.find((group) => idOrDbname(group) === names);
    const place = groups.findIndex((group) => idOrDbname(group) === anchor);
    if (added && place >= 0) groups.splice(place, 0, added);
  },
} satisfies Partial<BillMembers>;
