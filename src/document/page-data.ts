/** How the document editor takes the answer to a change of one of its fields into its form. */
import type { CallbackRecord, DocumentHeader, Field, FieldLayout, Group } from '@/shell/page-document';
import { type MergeRules, changed, mergeAnswer } from './answer-merge';
import { fixedDecimals } from './numbers';
import { isEmpty } from './values';

export interface PageDataOptions {
  /** The header of the page's document, for the decimal places. */
  header: DocumentHeader;
  /** Link fields that come anew show the title of their first link. */
  showsFirstLink?: boolean;
  /** Link fields that come anew show the titles of all their links. */
  showsLinks?: boolean;
  /** Whether a new value of a field is written with its decimals. Those of number fields are, unless said otherwise. */
  hasDecimals?(field: Field, value: unknown): boolean;
  /** Fields that came anew count only where the layout marks them as updated, and lists of rows never do. */
  takesOnlyUpdated?: boolean;
  /** A layout doesn't say whether a group is seen. */
  keepsGroups?: boolean;
  /** A layout doesn't say whether a field is seen. */
  keepsVisible?: boolean;
}

/** The attributes that answers set under their own name. */
export const attributeNames = new Set<string>([
  'title',
  'caption',
  'uitype',
  'type',
  'dbtype',
  'unit',
  'remark',
  'fronttext',
  'value',
  'text',
  'defvalue',
  'display',
  'visiblepredisplay',
  'edit',
  'notnull',
  'maxl',
  'max',
  'min',
  'maxv',
  'numbit',
  'typejson',
  'source',
  'links',
  'url',
  'callback',
  'formula',
] satisfies (keyof Field)[]);

const t = (word: string) => window.loadInternationalWord(word);

/** The group that names the next node gets its title from the script of the answer. */
function nextNodeTitle(script?: string): string | undefined {
  const node = ['上级', '下级'].find((word) =>
    script?.includes(
      `html.replace(newApp.loadInternationalWord('上级'),newApp.loadInternationalWord('${word}'))`,
    ),
  );
  return node && t(`${node}节点`);
}

/** The editor's groups with an answer taken in. Detail cards are built from the answer's rows elsewhere. */
export function mergePageData(groups: Group[], answer: CallbackRecord, options: PageDataOptions): Group[] {
  const nodeTitle = nextNodeTitle(answer.scripttext);
  const rules: MergeRules = {
    group(group, { named, renewed }) {
      // The server adds and removes the items of a quality check: that group is taken whole.
      const taken = renewed?.title === t('质检项') ? renewed : group;
      return changed(taken, {
        ...(named && !options.keepsGroups && { visible: named.visible }),
        ...(nodeTitle && group.dbname === 'NextProc' && { title: nodeTitle }),
      });
    },
    field(field, { named, renewed }) {
      const isTaken = !options.takesOnlyUpdated || (named?.updated && renewed?.uitype !== 'listview');
      if (renewed && isTaken) {
        const taken = named?.updated ? withDefault(renewed, options) : renewed;
        return options.showsLinks ? withLinkTitles(taken) : taken;
      }
      if (!named) return field;
      const { newattributes, nshow } = named;
      const visible = options.keepsVisible ? field.visible : nshow;
      const changes = attributes(field, newattributes ?? [], options);
      // What was missing is there now.
      if (field.hint && isEmpty(field.value) && !isEmpty(changes.value)) changes.hint = '';
      return changed(field, { ...changes, nshow, visible });
    },
  };
  return mergeAnswer(groups, answer, rules);
}

const isNumberBox = ({ uitype }: Field) => uitype === 'numberbox';

/** The server sends an attribute and what goes with it; more than that isn't for this page. */
const ATTRIBUTES = 2;

/**
 * New attributes. Value and text go together unless both are given; a first attribute brings them too when it is
 * the default, or has a name that fields don't have.
 */
function attributes(
  field: Field,
  list: NonNullable<FieldLayout['newattributes']>,
  { header, hasDecimals = isNumberBox }: PageDataOptions,
): Partial<Field> {
  const changes: Record<string, unknown> = {};
  for (const [place, { n, v }] of list.slice(0, ATTRIBUTES).entries()) {
    const isValue = place === 0 && (n === 'defvalue' || !attributeNames.has(n));
    changes[isValue ? 'value' : n] = v;
  }
  if (!('value' in changes || 'text' in changes)) return changes;
  const { value = changes.text, text = value } = changes;
  const written = (given: unknown) => (hasDecimals(field, given) ? fixed(given, field, header) : given);
  return { ...changes, value: written(value), text: written(text) } as Partial<Field>;
}

/** A field that the server made anew, with its default where it has no value. */
function withDefault(field: Field, { header, showsFirstLink }: PageDataOptions): Field {
  const { uitype, defvalue, value, links } = field;
  const changes: Partial<Field> = {};
  const isNothing = isEmpty(defvalue) || (uitype === 'selectbox' && String(defvalue) === '0');
  if (!isNothing && (value === undefined || value === null)) {
    const isNumber = uitype === 'numberbox' || uitype === 'moneybox';
    changes.value = changes.text = isNumber ? fixed(defvalue, field, header) : defvalue;
  }
  const title = links?.[0]?.title;
  if (showsFirstLink && uitype === 'linkbox' && title) changes.text = title;
  return changed(field, changes);
}

function withLinkTitles(field: Field): Field {
  const { uitype, links } = field;
  if (uitype !== 'linkbox' || !links?.[0]?.title) return field;
  const titles = links.flatMap(({ title }) => title || []);
  return changed(field, { text: titles.join(',') });
}

/** A decimal number with the field's places, or else the page's. */
function fixed<T>(value: T, { uitype, numbit }: Field, header: DocumentHeader): T | string {
  const places = Number(numbit) || (uitype === 'moneybox' ? header.moneybit : header.numberbit);
  const isDecimal = /^\d+\.?\d*$/.test(String(value));
  return isDecimal && places !== undefined ? fixedDecimals(Number(value), places) : value;
}
