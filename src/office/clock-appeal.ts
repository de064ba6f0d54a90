/** What the form for the appeal of a clock time shows: the times in question as one text, and the names of the handlers. */
import { withoutTags } from '@/cards/card-steps';
import { isEmpty } from '@/document/values';
import { optionsOf } from '@/fields/options';
import { clone } from '@/shell/clone';
import type { Field } from '@/shell/page-document';

/** The place of the field whose markup holds the names of the times. */
const TIMES = 2;

/** What stands behind a time in the text. */
const ends: Record<string, string | undefined> = { AppealBeginDate: '', AppealEndDate: '  ' };

const wordSign = /[\p{L}\p{N}]/u;

/** Whether a value stands among those of a text as a whole: "1" doesn't in "12,3". */
function holdsValue(text: string, value: string): boolean {
  if (!value) return false;
  for (let at = text.indexOf(value); at >= 0; at = text.indexOf(value, at + 1)) {
    const around = (text[at - 1] ?? '') + (text[at + value.length] ?? '');
    if (!wordSign.test(around)) return true;
  }
  return false;
}

const chosenNames = (field: Field) =>
  optionsOf(field)
    .filter(({ v }) => holdsValue(String(field.value ?? ''), String(v)))
    .map(({ n }) => `${n} `)
    .join('');

function takeDefault(child: Field): void {
  const isClocked = child.dbname === 'FirstTime' || child.dbname === 'LastTime';
  if (isClocked || (isEmpty(child.value) && !isEmpty(child.defvalue))) child.value = child.defvalue;
}

/** The fields of the form as they are shown. */
export function prepareAppeal(given: Field[]): Field[] {
  const fields = clone(given);
  let text = withoutTags(fields[TIMES]?.formathtml ?? '')
    .replace(/ |\r\n/g, '')
    .replace('@ClockTimeTxt', '');

  fields.forEach((field, place) => {
    const { dbname = '' } = field;
    if (dbname === 'isDefaultUser') field.visible = false;
    if (dbname === 'UserName' || dbname === 'Reason') field.text = field.value;
    for (const child of field.children ?? []) {
      takeDefault(child);
      const end = ends[child.dbname ?? ''];
      if (end !== undefined) {
        text = text.replace(`@${child.dbname}`, () => `${child.value ?? ''}${end}`);
        fields[place]!.formathtml = text;
      } else if (child.dbname === 'DisposeUser') {
        child.text = chosenNames(child);
        fields[place] = child;
      }
    }
  });
  return fields;
}
