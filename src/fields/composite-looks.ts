/** How composite fields look. The first look that applies counts. */
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

export interface Look {
  applies(field: Field): boolean;
  shows: 'nothing' | 'fields' | 'markup' | 'toggle' | 'discount' | 'drawings' | 'save';
  /** The composite field has no label of its own. */
  isPlain?: boolean;
  /** The fields inside go without their labels. */
  isBare?: boolean;
  /** The last field comes first. */
  isReversed?: boolean;
  /** What stands before the fields. */
  sign?: string;
  /** Events of the fields inside that are told to the page, with the names that they have there. */
  passes?: Record<string, string>;
}

const named =
  (...names: string[]) =>
  ({ dbname, id }: Field) =>
    names.includes(dbname || id || '');
const titled = (word: string) => (field: Field) => Boolean(field.title?.includes(t(word)));
export const isCustomer = ({ title }: Field) => title === t('关联客户');
const hasFields = ({ children }: Field) => Boolean(children?.length);
const all =
  (...tests: Look['applies'][]) =>
  (field: Field) =>
    tests.every((test) => test(field));
const isShown = ({ visible }: Field) => isSet(visible);
const isNameless = ({ dbname }: Field) => isEmpty(dbname);

const ticks = { checkoptionchange: 'checkoptionchange' };
const choices = { applytypecallback: 'listcallback' };

export const formLooks: Look[] = [
  { applies: isCustomer, shows: 'fields', isPlain: true, passes: { listcallback: 'listcallback' } },
  { applies: named('handlemenuButton'), shows: 'nothing' },
  { applies: named('setmore', 'setmore2', 'setmoreBusiness'), shows: 'toggle' },
  { applies: all(isShown, isNameless, titled('考勤时间')), shows: 'markup' },
  { applies: all(isShown, named('wTimeHtml'), titled('工时')), shows: 'fields' },
  { applies: all(isShown, named('CateidHtml')), shows: 'markup', isPlain: true },
  { applies: all(hasFields, named('moneyinfo')), shows: 'fields', isPlain: true },
  {
    applies: all(hasFields, named('salediv')),
    shows: 'fields',
    isBare: true,
    isReversed: true,
    passes: choices,
  },
  { applies: all(hasFields, named('yhdiv')), shows: 'discount', isBare: true, passes: choices },
  { applies: all(hasFields, named('yusuanBar')), shows: 'fields', sign: '¥' },
  { applies: all(hasFields, named('jtimebar')), shows: 'markup' },
  { applies: all(hasFields, named('invoice')), shows: 'fields', isBare: true, passes: ticks },
  {
    applies: all(hasFields, named('PayBackPreHtml')),
    shows: 'fields',
    isBare: true,
    isReversed: true,
    passes: ticks,
  },
  // The status of a work says what else is asked about it.
  { applies: all(hasFields, named('execstatusbar')), shows: 'fields', passes: choices },
  { applies: named('MobileDrawingImages'), shows: 'drawings' },
  { applies: hasFields, shows: 'fields', passes: ticks },
  { applies: () => true, shows: 'markup' },
];

export const scanLooks: Look[] = [
  { applies: isCustomer, shows: 'fields', isPlain: true },
  { applies: named('setmore'), shows: 'toggle' },
  { applies: hasFields, shows: 'fields', passes: { inputtextchange: 'datechange' } },
  { applies: named('btnSaveSum'), shows: 'save' },
  { applies: () => true, shows: 'markup' },
];

export const lookOf = (looks: Look[], field: Field): Look => looks.find(({ applies }) => applies(field))!;

/** Whether any field inside has a label to show. */
export const hasLabels = (fields: Field[]) => fields.some(({ title, caption }) => !isEmpty(caption || title));
