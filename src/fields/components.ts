/**
 * The field components under their global names, each with the control that holds its rules and the view that draws
 * it. A page looks a field's kind up in its own table, which gives one of these names; a page may register another
 * component under a name.
 */
import { BillEditor } from './bill-editor';
import ChangeNum from './ChangeNum.vue';
import { DateControl, DateRangeControl, ProductionDateControl } from './date-control';
import DateBox from './DateBox.vue';
import DateRangeBox from './DateRangeBox.vue';
import { field } from './field';
import InputRow from './InputRow.vue';
import InputText from './InputText.vue';
import InputTextarea from './InputTextarea.vue';
import { IntegerControl } from './integer-control';
import { late } from './late';
import { lateField } from './late-field';
import { LinkControl } from './link-control';
import { LinkDataControl } from './link-data-control';
import LinkBox from './LinkBox.vue';
import LinkBoxData from './LinkBoxData.vue';
import { MoneyControl } from './money-control';
import { NoneControl } from './none-control';
import NoneBox from './NoneBox.vue';
import NothingShown from './NothingShown.vue';
import { NumberControl } from './number-control';
import { EmailControl, HiddenControl, TextareaControl } from './plain-controls';
import PnumBox from './PnumBox.vue';
import { QuantityControl } from './quantity-control';
import { RadioControl } from './radio-control';
import RadioGroup from './RadioGroup.vue';
import type { ReportFields } from './report-fields';
import { SelectControl } from './select-control';
import SelectBox from './SelectBox.vue';
import SelectMultiBox from './SelectMultiBox.vue';
import { specialLink } from './special-links';
import { specialSelect } from './special-selects';
import { StepperControl } from './stepper-control';
import SvgIcon from './SvgIcon.vue';
import { SwitchControl } from './switch-control';
import { TextControl } from './text-control';
import { MultiControl, MultiPopControl } from './tick-control';
import { TreeControl } from './tree-control';

/** Fields of pages on which work is reported and checked. */
const ofReports = <Name extends keyof ReportFields>(name: Name) =>
  lateField(async () => ({ default: (await import('./report-fields')).reportFields[name] }));

/**
 * An entry made with field joins a control and a view, so several kinds can share one view: both
 * single date boxes draw DateBox, and the money, integer and number boxes draw InputRow. A third
 * argument can pick another control for a single record. With lateField, rules and view arrive
 * together on first use; with late inside field, only the view does, and the control can refuse a
 * save before that. The object has no type annotation, because one such as Record<string,
 * Component> would lose the names that the types below are built from.
 */
export const fieldComponents = {
  'address-box': lateField(() => import('./address-control')),
  'bill-editor': BillEditor,
  'bill-field-editor': lateField(() => import('./rich-text-control')),
  'carousel-box': lateField(() => import('./carousel-control')),
  'change-num': field(StepperControl, ChangeNum),
  'date-box': field(DateControl, DateBox),
  'date-gongxu-box': field(ProductionDateControl, DateBox),
  'date-range-box': field(DateRangeControl, DateRangeBox),
  'email-text': field(EmailControl, InputRow),
  'hidden-box': field(HiddenControl, NothingShown),
  'html-field': lateField(() => import('./composite-control')),
  'image-file': lateField(() => import('./image-control')),
  'input-file': lateField(() => import('./file-control')),
  'input-text': field(TextControl, InputText),
  'input-text-number': ofReports('input-text-number'),
  'input-textarea': field(TextareaControl, InputTextarea),
  'int-box': field(IntegerControl, InputRow),
  'label-list': late(() => import('./LabelList.vue')),
  'link-box': field(LinkControl, LinkBox, specialLink),
  'link-box-data': field(LinkDataControl, LinkBoxData),
  'money-box': field(MoneyControl, InputRow),
  'none-box': field(NoneControl, NoneBox),
  'none-gongxu-box': ofReports('none-gongxu-box'),
  'null-space': NothingShown,
  'num-box': field(NumberControl, InputRow),
  'num-gongxu-box': ofReports('num-gongxu-box'),
  'num-gongxu1-box': ofReports('num-gongxu1-box'),
  'number-box': ofReports('number-box'),
  'pnum-box': field(QuantityControl, PnumBox),
  'scan-html-field': lateField(() => import('./scan-composite-control')),
  'radio-group': field(RadioControl, RadioGroup),
  'select-box': field(SelectControl, SelectBox, specialSelect),
  'select-gongxu-box': ofReports('select-gongxu-box'),
  'select-multi-box': field(MultiControl, SelectMultiBox),
  'select-multi-pop': field(
    MultiPopControl,
    late(() => import('./SelectMultiPop.vue')),
  ),
  'sign-board': lateField(() => import('./sign-control')),
  'span-text': late(() => import('./SpanText.vue')),
  'svg-icon': SvgIcon,
  'switch-box': field(
    SwitchControl,
    late(() => import('./SwitchBox.vue')),
  ),
  'tree-box': field(
    TreeControl,
    late(() => import('./TreeBox.vue')),
  ),
};

/**
 * Follows the table by itself: an entry added or renamed above changes this type, and with it what
 * templates may use. It needs a name of its own because an interface can extend a named type but
 * not a typeof expression.
 */
type FieldComponents = typeof fieldComponents;

/**
 * This only adds types to those of Vue and registers nothing. A tag such as num-box still has to
 * be registered with the app or passed as a global component, or Vue can't resolve it when it
 * draws. The block extends the module instead of replacing it because this is itself a module,
 * with imports and exports.
 */
declare module 'vue' {
  // It has to be an interface, since only interfaces merge with the one that Vue declares; a type
  // alias of the same name would clash with it. The body stays empty because all members come from
  // the table.
  interface GlobalComponents extends FieldComponents {}
}
