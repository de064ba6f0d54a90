/** What forms of the older server interface have in common. */
import type { Field, PageDocument } from '../../src/shell/page-document.ts';
import { answer } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';

const withId = (one: Field): Field => ({ id: one.dbname, ...one });

/** Older documents know their fields by ids, and don't name their interface, nor the way to its root. */
export function older(document: PageDocument): PageDocument {
  const { header, body } = document;
  const groups = body.bill?.groups?.map((group) => ({
    id: group.dbname,
    caption: group.title,
    ...group,
    fields: group.fields.map(withId),
  }));
  return {
    ...document,
    header: { ...header, version: '', virpath: '' },
    body: { ...body, ...(groups && { bill: { ...body.bill, groups } }) },
  };
}

/** Asks who approves the form. The client posts it again to the address of its tool, with the one who is chosen. */
export const askForApprover = (request: PageRequest): PageDocument =>
  answer(request, {
    model: 'panel',
    panel: {
      caption: '选择审批人',
      groups: [
        {
          fields: [
            { id: 'level', value: 1 },
            {
              id: 'approver',
              title: '审批人',
              source: {
                options: field.options(request.company.managers.map(({ id, name }) => ({ id, title: name }))),
              },
            },
          ],
        },
      ],
    },
  });
