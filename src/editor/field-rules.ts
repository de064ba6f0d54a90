/** What stands in the place of a field whose component alone doesn't show it. */
import { markRaw } from 'vue';
import { isApproval } from '@/document/known-forms';
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import { isApprovalGroup } from '@/frame/approval-steps';
import { late } from '@/fields/late';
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

/** A report of work has its way to add a process while it is new, or being changed. */
function addsProcess({ page, field }: FormPlace): boolean {
  const state = page.qvml.body.bill?.uistatetext ?? '';
  const isChanged = state.includes(t('修改')) && isSet(field.formathtml);
  return field.dbname === 'ScanfButtonHtml' && isSet(field.nshow) && (state.includes('添加') || isChanged);
}

const isAddressList = isNamed('addresslist', 'shipaddresslist');

/** The first of a form's addresses, as a card. */
export const addressRule: FieldRule = {
  applies: (place) => isAddressList(place) && isSet(place.field.nshow),
  component: 'address-box',
};

export const editorRules: FieldRule[] = markRaw([
  addressRule,
  { applies: addsProcess, view: late(() => import('./ProcessAdding.vue')) },
  { applies: isCardList, view: DetailList },
  { applies: ({ group, index }) => index === 0 && isApprovalGroup(group), view: ApprovalRecords },
  { applies: ({ group }) => isApprovalGroup(group) },
  {
    applies: ({ page, group }) => group.dbname === 'QCProjectGroup' && isApproval(page.topbar.topbarTitle),
    view: QualityText,
  },
  { applies: (place) => isProductHead(place) && place.index === 0, view: ProductHead },
  { applies: isProductHead },
]);
