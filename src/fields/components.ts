/**
 * The field components under their global names, each with the control that holds its rules and the view that draws
 * it. A page looks a field's kind up in its own table, which gives one of these names; a page may register another
 * component under a name.
 */
import { CarouselControl } from './carousel-control';
import { DateControl, DateRangeControl, ProductionDateControl } from './date-control';
import DateBox from './DateBox.vue';
import DateRangeBox from './DateRangeBox.vue';
import { field } from './field';
import { FileControl } from './file-control';
import { ImageControl } from './image-control';
import InputRow from './InputRow.vue';
import InputTextarea from './InputTextarea.vue';
import LabelList from './LabelList.vue';
import { late } from './late';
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
import { ProductionSelectControl } from './production-select-control';
import { QuantityControl } from './quantity-control';
import { RadioControl } from './radio-control';
import RadioGroup from './RadioGroup.vue';
import { SelectControl } from './select-control';
import SelectBox from './SelectBox.vue';
import SelectMultiBox from './SelectMultiBox.vue';
import { SignControl } from './sign-control';
import SvgIcon from './SvgIcon.vue';
import { SwitchControl } from './switch-control';
import { TextControl } from './text-control';
import { MultiControl, MultiPopControl } from './tick-control';
import { TreeControl } from './tree-control';

export const fieldComponents = {
  'carousel-box': field(
    CarouselControl,
    late(() => import('./CarouselBox.vue')),
  ),
  'date-box': field(DateControl, DateBox),
  'date-gongxu-box': field(ProductionDateControl, DateBox),
  'date-range-box': field(DateRangeControl, DateRangeBox),
  'email-text': field(EmailControl, InputRow),
  'hidden-box': field(HiddenControl, NothingShown),
  'image-file': field(
    ImageControl,
    late(() => import('./ImageFile.vue')),
  ),
  'input-file': field(
    FileControl,
    late(() => import('./InputFile.vue')),
  ),
  'input-text': field(TextControl, InputRow),
  'input-textarea': field(TextareaControl, InputTextarea),
  'label-list': LabelList,
  'link-box': field(LinkControl, LinkBox),
  'link-box-data': field(LinkDataControl, LinkBoxData),
  'money-box': field(MoneyControl, InputRow),
  'none-box': field(NoneControl, NoneBox),
  'null-space': NothingShown,
  'num-box': field(NumberControl, InputRow),
  'pnum-box': field(QuantityControl, PnumBox),
  'radio-group': field(RadioControl, RadioGroup),
  'select-box': field(SelectControl, SelectBox),
  'select-gongxu-box': field(ProductionSelectControl, SelectBox),
  'select-multi-box': field(MultiControl, SelectMultiBox),
  'select-multi-pop': field(
    MultiPopControl,
    late(() => import('./SelectMultiPop.vue')),
  ),
  'sign-board': field(
    SignControl,
    late(() => import('./SignBoard.vue')),
  ),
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

type FieldComponents = typeof fieldComponents;

declare module 'vue' {
  interface GlobalComponents extends FieldComponents {}
}
