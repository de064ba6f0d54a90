import { type Component, h } from 'vue';
import DateBox from './DateBox.vue';
import DateRangeBox from './DateRangeBox.vue';
import LinkBox from './LinkBox.vue';
import LinkBoxData from './LinkBoxData.vue';
import SelectBox from './SelectBox.vue';

/** Fields that take their value from somewhere else: a choice, a picker page, the host's date picker. */
export const choiceFields: Record<string, Component> = {
  'link-box': LinkBox,
  'link-box-data': LinkBoxData,
  'select-box': SelectBox,
  'date-box': DateBox,
  'date-gongxu-box': (props: object) => h(DateBox, { ...props, production: true } as never),
  'date-range-box': DateRangeBox,
};
