/** Where the list of storage locations for a card lies. Its address names fields of the form and of the card. */
import { cellContent } from '@/document/cells';
import { listOfField } from '@/document/detail-list';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { form } from '@/editor/editor-script';
import { afterPrefix, callbackOf } from '@/fields/link-address';
import type { Field } from '@/shell/page-document';

export function locationAddress(field: Field, position = -1): string {
  const page = form();
  const fields = fieldsOf(page.bill.groups);
  const list = listOfField(page, field, position);
  const card = list.cards[position];
  const line = card && list.line(card);
  const valueOf = (name: string): unknown => {
    const own = fieldNamed(fields, name);
    if (own) return own.value ?? '';
    if (!card || name === field.dbname) return undefined;
    const { pNum, pName, pInfos } = card.infos;
    if (pNum.dbname === name) return Number(pNum.value) || 0;
    const shown = fieldNamed([...card.details, ...pInfos, pName], name);
    return shown ? (shown.value ?? '') : cellContent(line?.get(name)).value;
  };
  const address = fillTemplate(afterPrefix(callbackOf(field)), valueOf, {
    placeholders: ['@[name]', '@name'],
    url: true,
  });
  return window.getvirurl(address);
}
