/** What stands in the place of a field whose component alone doesn't show it. */
import type { Component } from 'vue';
import { t } from '@/shell/language';
import { type FormPlace, isCardList } from './card-lists';
import DetailList from './DetailList.vue';
import ProductHead from './ProductHead.vue';
import QualityText from './QualityText.vue';

export interface FieldRule {
  applies(place: FormPlace): boolean;
  /** Gets page, group and field; nothing is drawn without it. */
  view?: Component;
}

/** The first four fields of a group that begins with a product's picture. */
const isProductHead = ({ group, index }: FormPlace) =>
  index < 4 && group.fields[0]?.dbname?.toLowerCase() === 'productphoto';

/** The first rule that applies counts; a field without one is shown by its component. */
export const fieldRules: FieldRule[] = [
  { applies: isCardList, view: DetailList },
  {
    applies: ({ page, group }) =>
      group.dbname === 'QCProjectGroup' && page.topbar.topbarTitle === t('审批执行'),
    view: QualityText,
  },
  { applies: (place) => isProductHead(place) && place.index === 0, view: ProductHead },
  { applies: isProductHead },
];
