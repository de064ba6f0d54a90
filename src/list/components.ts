/** The tools of lists, under global names: the bars over a list, and the conditions of the filter sheet. */
import { type FunctionalComponent, h } from 'vue';
import DateRangeBox from '@/fields/DateRangeBox.vue';
import { field, type FieldProps } from '@/fields/field';
import InputRow from '@/fields/InputRow.vue';
import LinkBoxData from '@/fields/LinkBoxData.vue';
import ScrollArea from '@/frame/ScrollArea.vue';
import {
  CheckFilter,
  DateRangeFilter,
  isDateRange,
  LinkFilter,
  NumberRangeFilter,
  RadioFilter,
  RadioSearchFilter,
  RangeFilter,
  SelectFilter,
  TextFilter,
} from './filter-controls';
import FilterChips from './FilterChips.vue';
import FilterRange from './FilterRange.vue';
import SearchBar from './SearchBar.vue';
import SortBar from './SortBar.vue';
import StatusChips from './StatusChips.vue';

/**
 * Both are built once, out here. Built inside FilterDateBox, they would be new component types at
 * each render, and Vue would remount the box and lose its state.
 */
const DateRange = field(DateRangeFilter, DateRangeBox);
const NumberRange = field(NumberRangeFilter, FilterRange);
/**
 * One tag serves dates and numbers, chosen by the datas at each render. It declares no props, so
 * Vue passes all attributes as props and they go on whole.
 */
const FilterDateBox: FunctionalComponent<FieldProps> = (props) =>
  h(isDateRange(props.datas) ? DateRange : NumberRange, props);

/**
 * The keys are the tags that templates use. Several share FilterChips or FilterRange and differ
 * only in the filter class that field() joins to it.
 */
export const listComponents = {
  // Other pages load it where they use it.
  'scroll-area': ScrollArea,
  'search-bar': SearchBar,
  'sort-bar': SortBar,
  'change-check-box': StatusChips,
  'filter-check': field(CheckFilter, FilterChips),
  'filter-date-box': FilterDateBox,
  'filter-link-box': field(LinkFilter, LinkBoxData),
  'filter-radiosearch': field(RadioSearchFilter, FilterChips),
  'filter-range-box': field(RangeFilter, FilterRange),
  'filter-select': field(SelectFilter, FilterChips),
  'filter-text': field(TextFilter, InputRow),
  'radio-group-check': field(RadioFilter, FilterChips),
};

/**
 * Named first because an interface cannot extend a typeof expression.
 */
type ListComponents = typeof listComponents;

/**
 * Types only: a new entry above is known to templates without a change here, but nothing is
 * registered by this.
 */
declare module 'vue' {
  interface GlobalComponents extends ListComponents {}
}
