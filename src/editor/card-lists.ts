/** Which lists of a form are drawn as cards, and how. */
import { type Component, toRaw } from 'vue';
import type { DetailList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { isStockOutRequest } from '@/document/known-forms';
import { fieldsOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { cardEvents } from './field-events';
import { type FormPlace, ruleFor } from './form-place';

const isOneOf = (title: string, words: string[]) => words.some((word) => title === t(word));

const urlHolds = ({ qvml }: FormPlace['page'], part: string) => Boolean(qvml.url?.includes(part));

/** Lists that are drawn as cards wherever they stand. */
const detailLists = [
  'ScanfButtonBG',
  'detaillvf',
  'mxlvw',
  'Bankin2',
  'bankout2',
  'payBackSureList',
  'ScanfButtonCL',
  'ConstructionReportMaterialList',
];

/** Forms of the warehouse whose list is known by the title of its group. */
function isWarehouseList({ page, group }: FormPlace): boolean {
  const { topbarTitle } = page.topbar;
  const isForm =
    (topbarTitle === t('入库申请') && (page.isScanWindow || !urlHolds(page, '/kuin/MobileKuinApply.ashx'))) ||
    (isStockOutRequest(topbarTitle) && !urlHolds(page, 'stock/Pages/Kuout/MobileKuout.ashx')) ||
    topbarTitle === t('发货申请');
  return isForm && titleHolds(group.title, '明细');
}

function isDetailList(place: FormPlace): boolean {
  const { page, group, field, index } = place;
  const { dbname = '', uitype } = field;
  const { topbarTitle } = page.topbar;
  if (isOneOf(topbarTitle, ['费用报销添加', '费用报销修改', '费用申请修改', '费用申请添加'])) return false;
  return (
    detailLists.includes(dbname) ||
    (dbname === 'caigoulist' && group.dbname === 'CGDetailsGrouop') ||
    (dbname === 'yujihualist' && index === 0) ||
    (dbname === 'lllvw' && page.isEditModel && topbarTitle === t('项目领料添加')) ||
    (uitype === 'listview' && isOneOf(topbarTitle, ['调拨审批', '调拨出库', '调拨入库'])) ||
    isWarehouseList(place)
  );
}

/** How a list of cards looks, and what can be done on it. */
export interface CardListStyle {
  /** The list whose cards these are. A variant of the page names one of its own. */
  list(page: EditorPage): DetailList;
  events: Record<string, string>;
  /** What a swipe uncovers. */
  buttons: readonly ('edit' | 'delete')[];
  /** While cards can be ticked, single ones can still be deleted. */
  deletesWhileTicking?: boolean;
  /** What stands on the card in place of the name, the lines and the fields of its row. */
  face?: Component;
  /** What stands above all cards and the buttons for adding some. */
  top?: Component;
  /** The colour of a line that is only read. */
  colour?(line: CardField): string | undefined;
  /** Lines that are shown in a way of their own, by their columns. */
  lines?: Partial<Record<string, Component>>;
  /** A title above a card, for the cards that begin with it. */
  heading?(page: EditorPage, card: DetailCard): string;
  /** The whole row is a form: its name and what is only read have field components, too. */
  isForm?: boolean;
  /** Rows that stand for a product have their parts below them. All that is known of either is shown. */
  hasParts?: boolean;
  /** A button below the cards: its text, and the function of the private script that adds a row. */
  add?: [text: string, run: 'listAdd' | 'listAddCarDetail' | 'listAddCountDetail'];
}

declare global {
  interface FormHooks {
    listAdd?(): void;
    listAddCarDetail?(): void;
    listAddCountDetail?(): void;
  }
}

export const generalCards: CardListStyle = {
  list: ({ details }) => details,
  events: cardEvents,
  buttons: ['edit', 'delete'],
};

const plain: CardListStyle = { ...generalCards, buttons: [] };
/** What is picked on a card goes into its row at once. */
export const processCards: CardListStyle = {
  ...plain,
  events: { ...cardEvents, listcallback: 'listGongxuCallback' },
};
/** The rows of constructions, inspections and acceptances are filled in by their scripts. */
const scripted: CardListStyle = {
  ...plain,
  events: { ...cardEvents, listcallback: 'listYanShouMXCallback' },
  add: ['添加明细', 'listAddCarDetail'],
};

const machinery: CardListStyle = { ...scripted, list: ({ machines }) => machines, add: undefined };

export type CardStyles = Record<string, CardListStyle | undefined>;

/** Lists that differ from the general one, or that are known by their name only while they are shown. */
export const cardStyles: CardStyles = {
  mxlvw: { ...generalCards, add: ['添加明细', 'listAdd'] },
  ConstructionReportLaborCost: {
    ...scripted,
    list: ({ workers }) => workers,
    events: {
      deleteitem: 'deleteitem',
      listcallback: 'listYanShouMXCallback',
      inputtextend: 'inputtextendResult',
      selectcar: 'selectcar',
    },
  },
  ConstructionMachinerysList: machinery,
  ScanfButtonSB: machinery,
  VehicleDetailsLvw: { ...processCards, add: ['用车车辆', 'listAddCarDetail'] },
  DirectMoneyGroupList: { ...processCards, add: ['添加账户', 'listAddCountDetail'] },
  QualityAcceptanceList: scripted,
  SecurityCheckList: scripted,
  nextnodeList: processCards,
  proList: {
    ...processCards,
    events: { ...processCards.events, lvwcallback: 'lwvCallback' },
    isForm: true,
  },
};

export const styleOf = ({ cardStyles }: FormPlace['page'], { dbname = '' }: Field): CardListStyle =>
  cardStyles[dbname] ?? generalCards;

export const isCardList = (place: FormPlace): boolean =>
  isDetailList(place) ||
  (Boolean(place.page.cardStyles[place.field.dbname ?? '']) && isSet(place.field.nshow));

/** The field of a list on pages whose lists are all known by their names. */
export const linesNamed = (page: EditorPage, groups: Group[], list: DetailList): Field | undefined =>
  fieldsOf(groups).find(
    ({ dbname = '', listview }) => listview && page.cardStyles[dbname]?.list(page) === list,
  );

/** Whether the cards stand at this field. The buttons above a list are a field too, and each card is drawn once. */
export function holdsCards(page: EditorPage, field: Field): boolean {
  const groups = (page.bill.groups ?? []).filter(({ visible }) => isSet(visible));
  const places = groups.flatMap((group) =>
    group.fields.map((field, index) => ({ page, group, field, index })),
  );
  const isSame = (place: FormPlace) => toRaw(place.field) === toRaw(field);
  const viewAt = (place?: FormPlace) => place && ruleFor(page.fieldRules, place)?.view;
  const view = viewAt(places.find(isSame));
  const list = styleOf(page, field).list(page);
  const first = places.find(
    (place) => styleOf(page, place.field).list(page) === list && viewAt(place) === view,
  );
  return Boolean(first && isSame(first));
}
