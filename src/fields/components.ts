/**
 * The field components under their global names. A page looks a field's kind up in its own table, which gives
 * one of these names; a page may register another component under a name.
 */
import { choiceFields } from './choice-fields';
import { valueFields } from './value-fields';

export const fieldComponents = { ...valueFields, ...choiceFields };
