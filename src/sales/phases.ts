/** The phases of a project's workflow, as the server sends and takes them. */
import { isEmpty } from '@/document/values';
import { hasValue, optionsOf } from '@/fields/options';
import type { Field } from '@/shell/page-document';

/** A phase is a list of fields. One of them may hold further phases. */
export type Phase = Field[] & {
  /** It has phases below it, which can be shown or hidden. */
  isChildList: boolean;
  isExpand: boolean;
};

/** The phases that a field holds. */
export function phasesIn({ uitype, value }: Field): Field[][] {
  const phases: unknown = value;
  return uitype === 'list' && Array.isArray(phases) ? phases : [];
}

/** Decimals of quantities and amounts, which aren't told with the fields. */
interface Places {
  number?: number;
  money?: number;
}

export function openPhase(fields: Field[]): Phase {
  const { number, money } = Bill.dot;
  for (const field of fields) {
    setUp(field, { number, money });
    for (const below of phasesIn(field)) {
      for (const one of below) setUp(one, { number: number || 8, money: money || 2 });
    }
  }
  const isChildList = fields.some((field) => phasesIn(field).length > 0);
  return Object.assign(fields, { isChildList, isExpand: isChildList });
}

const flags: Record<string, boolean | undefined> = { true: true, false: false };

function setUp(field: Field, { number, money }: Places): void {
  const { dbname, uitype, notnull, visible } = field;
  field.notnull = flags[String(notnull)] ?? notnull;
  field.visible = flags[String(visible)] ?? visible;
  if (dbname === 'Timeproject') Object.assign(field, { min: 0, numbit: number });
  if (dbname === 'Budgetmoney') Object.assign(field, { dbtype: 'money', min: 0, numbit: money });
  if (uitype === 'select' && !isEmpty(field.value)) unpackOptions(field);
}

/** A choice has its options in its value: "1=one|2=two". */
function unpackOptions(field: Field): void {
  const packed = String(field.value);
  const pieces = packed.startsWith('|') ? [packed] : packed.split('|');
  const options = pieces.map((piece) => {
    const [v = '', n = ''] = piece.split('=');
    return { n, v };
  });
  const { defvalue } = field;
  const isChosen = !isEmpty(defvalue) && String(defvalue) !== '0';
  const option = isChosen ? options.find((one) => hasValue(one, defvalue)) : options[0];
  if (option) Object.assign(field, { text: option.n, value: option.v });
  field.source = { options };
}

/** A choice that isn't among the options still holds them all: what the server had chosen stays. */
function savedValue(field: Field): Field['value'] {
  const { uitype, value, defvalue } = field;
  const isUnknown =
    uitype === 'select' && !isEmpty(value) && !optionsOf(field).some((one) => hasValue(one, value));
  return isUnknown ? defvalue : value;
}

function valuesOf(fields: Field[]): Record<string, Field['value']> {
  const values: Record<string, Field['value']> = {};
  for (const field of fields) values[field.dbname ?? ''] = savedValue(field);
  return values;
}

/** Each phase, followed by those below it. */
export const savedPhases = (phases: Field[][]): Record<string, Field['value']>[] =>
  phases.flatMap((fields) => [
    valuesOf(fields.filter(({ uitype }) => uitype !== 'list')),
    ...fields.flatMap(phasesIn).map(valuesOf),
  ]);
