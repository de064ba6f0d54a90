/** What stands in the place of a field whose component alone doesn't show it. */
import { markRaw } from 'vue';
import { isSet } from '@/document/values';
import { isApprovalGroup } from '@/frame/approval-steps';
import ApprovalRecords from './ApprovalRecords.vue';
import { isCardList } from './card-lists';
import DetailList from './DetailList.vue';
import { type FieldRule, type FormPlace, isNamed } from './form-place';
import ProductHead from './ProductHead.vue';
import QualityText from './QualityText.vue';

/** The first four fields of a group that begins with a product's picture. */
function isProductHead({ page, group, index }: FormPlace): boolean {
  const { dbname = '' } = group.fields[0] ?? {};
  const isPhoto = page.isScanWindow ? dbname === 'productPhoto' : dbname.toLowerCase() === 'productphoto';
  return index < 4 && isPhoto;
}

const isAddressList = isNamed('addresslist', 'shipaddresslist');

/** The first of a form's addresses, as a card. */
export const addressRule: FieldRule = {
  applies: (place) => isAddressList(place) && isSet(place.field.nshow),
  component: 'address-box',
};

export const editorRules: FieldRule[] = markRaw([
  addressRule,
  { applies: isCardList, view: DetailList },
  { applies: ({ group, index }) => index === 0 && isApprovalGroup(group), view: ApprovalRecords },
  { applies: ({ group }) => isApprovalGroup(group) },
  {
    applies: ({ page, group }) => group.dbname === 'QCProjectGroup' && page.isApproval,
    view: QualityText,
  },
  { applies: (place) => isProductHead(place) && place.index === 0, view: ProductHead },
  { applies: isProductHead },
]);
