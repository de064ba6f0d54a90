/** Which lists of a form are drawn as cards, and how. */
import { toRaw } from 'vue';
import { titleHolds } from '@/document/titles';
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { cardEvents, type FieldEvents } from './field-events';

export interface FormPlace {
  page: EditorPage;
  group: Group;
  field: Field;
  /** The place in the group. */
  index: number;
}

const isOneOf = (title: string, words: string[]) => words.some((word) => title === t(word));

const urlHolds = ({ qvml }: EditorPage, part: string) => Boolean(qvml.url?.includes(part));

/** Lists that are drawn as cards wherever they stand. */
const detailLists = [
  'ScanfButtonBG',
  'detaillvf',
  'mxlvw',
  'Bankin2',
  'bankout2',
  'payBackSureList',
  'ConstructionReportMaterialList',
];

/** Forms of the warehouse whose list is known by the title of its group. */
function isWarehouseList(page: EditorPage, group: Group): boolean {
  const { topbarTitle } = page.topbar;
  const isForm =
    (topbarTitle === t('入库申请') && !urlHolds(page, '/kuin/MobileKuinApply.ashx')) ||
    (topbarTitle === t('出库申请') && !urlHolds(page, 'stock/Pages/Kuout/MobileKuout.ashx')) ||
    topbarTitle === t('发货申请');
  return isForm && titleHolds(group.title, '明细');
}

function isDetailList({ page, group, field, index }: FormPlace): boolean {
  const { dbname = '', uitype } = field;
  const { topbarTitle } = page.topbar;
  if (isOneOf(topbarTitle, ['费用报销添加', '费用报销修改', '费用申请修改', '费用申请添加'])) return false;
  return (
    detailLists.includes(dbname) ||
    (dbname === 'caigoulist' && group.dbname === 'CGDetailsGrouop') ||
    (dbname === 'yujihualist' && index === 0) ||
    (dbname === 'lllvw' && page.isEditModel && topbarTitle === t('项目领料添加')) ||
    (uitype === 'listview' && isOneOf(topbarTitle, ['调拨审批', '调拨出库', '调拨入库'])) ||
    isWarehouseList(page, group)
  );
}

/** How a list of cards looks, and what can be done on it. */
export interface CardListStyle {
  /** The list of the page whose cards these are. */
  list: 'details' | 'workers' | 'machines';
  events: FieldEvents;
  /** A swipe uncovers the buttons that open and delete a row. */
  hasButtons: boolean;
  /** A button below the cards: its text, and the function of the private script that adds a row. */
  add?: [text: string, run: 'listAdd' | 'listAddCarDetail' | 'listAddCountDetail'];
}

declare global {
  interface Window {
    listAdd?(): void;
    listAddCarDetail?(): void;
    listAddCountDetail?(): void;
  }
}

const general: CardListStyle = { list: 'details', events: cardEvents, hasButtons: true };

const plain: CardListStyle = { ...general, hasButtons: false };
/** The rows of constructions, inspections and acceptances are filled in by their scripts. */
const scripted: CardListStyle = {
  ...plain,
  events: { ...cardEvents, listcallback: 'listYanShouMXCallback' },
  add: ['添加明细', 'listAddCarDetail'],
};

/** Lists that differ from the general one, or that are known by their name only while they are shown. */
const styles: Record<string, CardListStyle | undefined> = {
  mxlvw: { ...general, add: ['添加明细', 'listAdd'] },
  ConstructionReportLaborCost: {
    ...scripted,
    list: 'workers',
    events: {
      deleteitem: 'deleteitem',
      listcallback: 'listYanShouMXCallback',
      inputtextend: 'inputtextendResult',
      selectcar: 'selectcar',
    },
  },
  ConstructionMachinerysList: { ...scripted, list: 'machines', add: undefined },
  VehicleDetailsLvw: { ...plain, add: ['用车车辆', 'listAddCarDetail'] },
  DirectMoneyGroupList: { ...plain, add: ['添加账户', 'listAddCountDetail'] },
  QualityAcceptanceList: scripted,
  SecurityCheckList: scripted,
  ProcessInfoListView: general,
  nextnodeList: plain,
};

export const styleOf = ({ dbname = '' }: Field): CardListStyle => styles[dbname] ?? general;

export const isCardList = (place: FormPlace): boolean =>
  isDetailList(place) || (Boolean(styles[place.field.dbname ?? '']) && isSet(place.field.nshow));

/** Whether the cards stand at this field. The buttons above a list are a field too, and each card is drawn once. */
export function holdsCards(page: EditorPage, field: Field): boolean {
  const { list } = styleOf(field);
  const groups = (page.bill.groups ?? []).filter(({ visible }) => isSet(visible));
  const places = groups.flatMap((group) =>
    group.fields.map((field, index) => ({ page, group, field, index })),
  );
  const first = places.find((place) => styleOf(place.field).list === list && isCardList(place));
  return toRaw(first?.field) === toRaw(field);
}
