/** Which lists of a form are drawn as cards, and how. */
import { type Component, toRaw } from 'vue';
import type { DetailList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { cardEvents } from './field-events';
import { type FormPlace, ruleFor } from './form-place';

/** Lists that are drawn as cards wherever they stand. */
const cardLists = ['ScanfButtonBG', 'detaillvf', 'mxlvw'];

export const isKnownList = ({ field }: FormPlace): boolean => cardLists.includes(field.dbname ?? '');

type AddHook = 'listAdd' | 'listAddCarDetail' | 'listAddCountDetail' | 'add' | 'addRows';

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
  /** The fields stand below it all the same, and a swipe may begin on them. */
  hasFields?: boolean;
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
  /** A button below the cards: its text, and the function of the page or its private script that adds a row. */
  add?: [text: string, run: AddHook];
}

declare global {
  interface FormHooks {
    listAdd?(): void;
    listAddCarDetail?(): void;
    listAddCountDetail?(): void;
    /** Instalments by the contract, and by the progress of the work. */
    add?(): void;
    addRows?(): void;
  }
}

export const generalCards: CardListStyle = {
  list: ({ details }) => details,
  events: cardEvents,
  buttons: ['edit', 'delete'],
};

const plain: CardListStyle = { ...generalCards, buttons: [] };
/** What is picked on a card goes into its row at once. Processes are such rows. */
export const processCards: CardListStyle = {
  ...plain,
  events: { ...cardEvents, listcallback: 'listGongxuCallback' },
};
/** The rows of constructions, inspections and acceptances are filled in by their scripts. */
export const scriptedCards: CardListStyle = {
  ...plain,
  events: { ...cardEvents, listcallback: 'listYanShouMXCallback' },
  add: ['添加明细', 'listAddCarDetail'],
};

/**
 * By the names of fields, or else by their kinds. Lists whose names are only known here are cards while the server
 * shows them.
 */
export type CardStyles = Record<string, CardListStyle | undefined>;

/** Lists that differ from the general one. */
export const cardStyles: CardStyles = { mxlvw: { ...generalCards, add: ['添加明细', 'listAdd'] } };

export const styleOf = (
  { cardStyles }: FormPlace['page'],
  { dbname = '', uitype = '' }: Field,
): CardListStyle => cardStyles[dbname] ?? cardStyles[uitype] ?? generalCards;

export const isCardList = (place: FormPlace): boolean =>
  place.page.hasCards(place) ||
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
