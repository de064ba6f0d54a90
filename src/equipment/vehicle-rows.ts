/**
 * The vehicles of an application. They are added, numbered and deleted on the page alone, and picked one by one; the server
 * learns of them when the form is saved.
 */
import { toRaw } from 'vue';
import { type DetailCard, placesOf } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { addCards } from '@/editor/detail-cards';
import { type EditorScript, form } from '@/editor/editor-script';
import { removeBlock } from '@/editor/row-deleting';
import { t } from '@/shell/language';
import type { Cell, Field, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { VehicleForm } from './vehicle-form';

const WORD = '车辆';
const LABEL = 'CarUseOrderNUmber';
const DRIVER = 'UseDriver';

const label = (number: number) => `${t(WORD)}${number}`;
const newRow = ({ headers }: ListView, number: number): Cell[] =>
  headers.map((_, place) => (place ? '' : label(number)));

/** A new application asks for one vehicle. */
function start(): void {
  for (const { uitype, listview } of fieldsOf(windowDocument()?.body.bill?.groups)) {
    if (uitype === 'listview' && listview && !listview.rows?.length) listview.rows = [newRow(listview, 1)];
  }
}

function add(): void {
  const { details } = form();
  if (details.list) addCards(form(), details, [newRow(details.list, details.rows.length + 1)]);
}

function remove(): void {
  const { list, card, item } = form().delateDetailsItem;
  if (list) removeBlock(form(), list, card, item as Field, WORD);
}

/** The editor takes all vehicles that a form comes with for the first one, which can't be deleted. */
function numbered(cards: DetailCard[]): DetailCard[] {
  placesOf(cards, toRaw(form().details.rows)).forEach((place, { details }) => {
    const field = fieldNamed(details, LABEL);
    if (field && place)
      Object.assign(field, { delete: false, text: label(place + 1), value: label(place + 1) });
  });
  return cards;
}

/** What the list of vehicles answers, and the card on which one was asked for. */
interface PickedVehicle {
  position?: number;
  CarId?: Cell;
  CarName?: Cell;
  CarDriverId?: Cell;
}

/** Fills in the vehicle and who drives it. Whoever can't be chosen on the form doesn't take the place of another. */
function take({ position = -1, CarId, CarName, CarDriverId }: PickedVehicle): void {
  const { details } = form();
  const card = details.cards[position];
  if (!card) return;
  const driver = fieldNamed(card.details, DRIVER);
  const isKnown = !driver || driver.source?.options?.some(({ v }) => String(v) === String(CarDriverId));
  const cells: [string, Cell][] = [
    ['CarId', CarId],
    ['CarCode', CarName],
    ...(isKnown ? [[DRIVER, CarDriverId] as [string, Cell]] : []),
  ];
  for (const [column, value] of cells) {
    const field = fieldNamed(card.details, column);
    if (field) showValue(field, value);
    details.set(card, column, value);
  }
}

export const vehicleScript: EditorScript = {
  form: { page: VehicleForm },
  hooks: {
    loadScript: start,
    listAddCarDetail: add,
    sureDeleteCar: remove,
    selectCarData: (answer) => take(answer as PickedVehicle),
    dealDataAgain: numbered,
  },
};
