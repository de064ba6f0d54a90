/** The save check of cards that aren't drawn: their fields have no component that could judge them. */
import { toRaw } from 'vue';
import type { DetailCard } from '@/document/detail-rows';
import { DateControl, DateRangeControl } from '@/fields/date-control';
import { FieldControl, type FieldPlace } from '@/fields/field-control';
import { LinkControl } from '@/fields/link-control';
import { MoneyControl } from '@/fields/money-control';
import { NumberControl } from '@/fields/number-control';
import { EmailControl, TextareaControl } from '@/fields/plain-controls';
import { SelectControl } from '@/fields/select-control';
import { TextControl } from '@/fields/text-control';
import { type FieldKinds, kindOf } from '@/frame/field-kinds';
import type { Field } from '@/shell/page-document';

/** The rules of components that have some of their own. */
const controls: Record<string, new (field: Field, place: FieldPlace) => FieldControl> = {
  'input-text': TextControl,
  'email-text': EmailControl,
  'input-textarea': TextareaControl,
  'num-box': NumberControl,
  'money-box': MoneyControl,
  'select-box': SelectControl,
  'link-box': LinkControl,
  'date-box': DateControl,
  'date-range-box': DateRangeControl,
};

/**
 * Stops at the first field with a problem, so the fields after it get no control at all; a card
 * without fields passes. Only `details` is judged: the quantity, name and info lines in `infos`
 * are not looked at here.
 */
export function isCardValid(card: DetailCard, position: number, kinds: FieldKinds): boolean {
  const place = { index: position, position };
  return toRaw(card).details.every((field) => {
    const component = kinds[kindOf(field)];
    // A kind that `kinds` maps to no component passes unjudged. This differs from a component
    // missing in `controls`, which is still judged, by the base `FieldControl`.
    if (!component) return true;
    const control = new (controls[component] ?? FieldControl)(toRaw(field), place);
    // Runs before `isChecked` and `problem()` are read, so both answer for a control that has been
    // through `created()`.
    control.created();
    // `problem()` is asked only where `isChecked` holds; other fields pass.
    return !control.isChecked || !control.problem();
  });
}
