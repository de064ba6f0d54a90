/** The fields of pages on which work is reported and checked. Forms don't have them, so they load together, late. */
import {
  DefaultNumberControl,
  NumberTextControl,
  ProductionNumberControl,
  WageShareControl,
} from './detailed-number';
import { field } from './field';
import NoneBox from './NoneBox.vue';
import NumberWithDetails from './NumberWithDetails.vue';
import { ProcessHeadControl } from './process-head-control';
import { ProductionSelectControl, specialProductionSelect } from './production-select-control';
import SelectBox from './SelectBox.vue';

export const reportFields = {
  'input-text-number': field(NumberTextControl, NumberWithDetails),
  'none-gongxu-box': field(ProcessHeadControl, NoneBox),
  'num-gongxu-box': field(ProductionNumberControl, NumberWithDetails),
  'num-gongxu1-box': field(WageShareControl, NumberWithDetails),
  'number-box': field(DefaultNumberControl, NumberWithDetails),
  'select-gongxu-box': field(ProductionSelectControl, SelectBox, specialProductionSelect),
};

export type ReportFields = typeof reportFields;
