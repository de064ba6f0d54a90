import { type Component, h } from 'vue';
import EmailText from './EmailText.vue';
import HiddenBox from './HiddenBox.vue';
import InputText from './InputText.vue';
import InputTextarea from './InputTextarea.vue';
import MoneyBox from './MoneyBox.vue';
import NoneBox from './NoneBox.vue';
import NumBox from './NumBox.vue';
import PnumBox from './PnumBox.vue';

/** Fields whose value is edited in place. */
export const valueFields: Record<string, Component> = {
  'input-text': InputText,
  'email-text': EmailText,
  'input-textarea': InputTextarea,
  'hidden-box': HiddenBox,
  'null-space': () => h('i', { hidden: true }),
  'num-box': NumBox,
  'money-box': MoneyBox,
  'pnum-box': PnumBox,
  'none-box': NoneBox,
};
