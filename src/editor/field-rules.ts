/** What stands in the place of a field whose component alone doesn't show it. */
import type { Component } from 'vue';
import { titleHolds } from '@/document/titles';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import DetailList from './DetailList.vue';
import type { EditorPage } from './editor-page';
import ProductHead from './ProductHead.vue';
import QualityText from './QualityText.vue';

export interface FieldPlace {
  page: EditorPage;
  group: Group;
  field: Field;
  /** The place in the group. */
  index: number;
}

export interface FieldRule {
  applies(place: FieldPlace): boolean;
  /** Gets page, group and field; nothing is drawn without it. */
  view?: Component;
}

const isOneOf = (title: string, words: string[]) => words.some((word) => title === t(word));

const urlHolds = ({ qvml }: EditorPage, part: string) => Boolean(qvml.url?.includes(part));

/** Lists that are drawn as cards wherever they stand. */
const cardLists = ['ScanfButtonBG', 'detaillvf', 'mxlvw', 'Bankin2', 'bankout2', 'payBackSureList'];

/** Forms of the warehouse whose list is known by the title of its group. */
function isWarehouseList(page: EditorPage, group: Group): boolean {
  const { topbarTitle } = page.topbar;
  const isForm =
    (topbarTitle === t('入库申请') && !urlHolds(page, '/kuin/MobileKuinApply.ashx')) ||
    (topbarTitle === t('出库申请') && !urlHolds(page, 'stock/Pages/Kuout/MobileKuout.ashx')) ||
    topbarTitle === t('发货申请');
  return isForm && titleHolds(group.title, '明细');
}

export function isDetailList({ page, group, field, index }: FieldPlace): boolean {
  const { dbname = '', uitype } = field;
  const { topbarTitle } = page.topbar;
  if (isOneOf(topbarTitle, ['费用报销添加', '费用报销修改', '费用申请修改', '费用申请添加'])) return false;
  return (
    cardLists.includes(dbname) ||
    (dbname === 'caigoulist' && group.dbname === 'CGDetailsGrouop') ||
    (dbname === 'yujihualist' && index === 0) ||
    (dbname === 'lllvw' && page.isEditModel && topbarTitle === t('项目领料添加')) ||
    (uitype === 'listview' && isOneOf(topbarTitle, ['调拨审批', '调拨出库', '调拨入库'])) ||
    isWarehouseList(page, group)
  );
}

/** The first four fields of a group that begins with a product's picture. */
const isProductHead = ({ group, index }: FieldPlace) =>
  index < 4 && group.fields[0]?.dbname?.toLowerCase() === 'productphoto';

/** The first rule that applies counts; a field without one is shown by its component. */
export const fieldRules: FieldRule[] = [
  { applies: isDetailList, view: DetailList },
  {
    applies: ({ page, group }) =>
      group.dbname === 'QCProjectGroup' && page.topbar.topbarTitle === t('审批执行'),
    view: QualityText,
  },
  { applies: (place) => isProductHead(place) && place.index === 0, view: ProductHead },
  { applies: isProductHead },
];
