/** Who has borrowed vehicles of the company gives them back with a note about each. */
import type { Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { kinds, vehicles as allVehicles } from '../company/vehicles.ts';
import { saveButton } from '../framework/answers.ts';
import { carried, type DetailColumn, info, input, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const address = 'sysn/view/office/car/ReturnCarMobileAdd.ashx';

interface Vehicle {
  id: number;
  plate: string;
  model: string;
  /** The kilometres on its clock. */
  distance: number;
  /**
   * Set to false by save and never back to true here. lent filters by it, so a returned vehicle
   * drops out of the form and of what save accepts.
   */
  isLent: boolean;
}

/** The user has two of them. */
const vehicles = records((company): Vehicle[] =>
  allVehicles(company)
    .slice(3, 5)
    .map(({ id, title, kind }) => ({
      id,
      plate: title,
      model: kinds.find((one) => one.id === kind)!.title,
      distance: 12_050 * id,
      isLent: true,
    })),
);

/**
 * open and save both start from this. It filters the array but hands out the same vehicle objects,
 * so what save assigns to them changes the records themselves.
 */
const lent = ({ company }: PageRequest) => vehicles(company).filter(({ isLent }) => isLent);

const states = ['完好', '需保养', '需维修'];

/**
 * save picks ID and distance out of the submitted rows by these names, so renaming a column means
 * changing save as well. The distance starts at the known reading, and the condition at 1, which
 * is 完好.
 */
const columns: DetailColumn<Vehicle>[] = [
  carried('ID', ({ id }) => id),
  info('plate', '车牌号', ({ plate }) => plate),
  info('model', '车型', ({ model }) => model),
  input('distance', '返还里程', ({ distance }) => distance, { uitype: 'intbox' }),
  input('state', '车况', () => 1, { uitype: 'selectbox', source: { options: field.choices(states) } }),
];

/**
 * Each row is an array of cells in the order of columns, and index ties a header to its cell.
 * showmaps lists the places of the columns to show: if the first of the five were not shown, it
 * would be [1, 2, 3, 4].
 */
const groups = (request: PageRequest): Group[] => [
  field.group('base', '返还信息', [
    field.text('person', '返还人', request.company.user.name, readonly),
    field.date('date', '返还日期', day(0), required),
    field.lines('intro', '备注', ''),
  ]),
  field.group('vehicles', '车辆信息', [
    {
      dbname: 'cars',
      uitype: 'listview',
      visible: true,
      nshow: true,
      listview: {
        id: 'cars',
        headers: columns.map(({ header }, index) => ({ ...header, index })),
        rows: lent(request).map((vehicle) => columns.map(({ cell }) => cell(vehicle))),
        showmaps: columns.flatMap(({ shown }, index) => (shown ? [index] : [])),
      },
    },
  ]),
];

const vehicleReturn = formPage({
  // With nothing lent, the form is refused instead of opening with an empty list.
  open: (request) =>
    lent(request).length
      ? { title: '返还申请', groups: groups(request), tools: [saveButton('提交')] }
      : refuse('没有待返还的车辆'),
  save(request) {
    const known = lent(request);
    // Submitted ids are turned into numbers to match. The search covers just the vehicles still
    // lent, so a form sent a second time is refused here.
    const returned = readList(request.text('cars')).map(({ ID, distance }) => ({
      vehicle: known.find(({ id }) => id === Number(ID)) ?? refuse('该车辆已返还'),
      distance: Number(distance),
    }));
    // An equal reading passes. Vehicle 4 starts at 12,050 × 4 = 48,200 kilometres: 48,199 is
    // refused, 48,200 accepted.
    const wrong = returned.find(({ vehicle, distance }) => distance < vehicle.distance);
    if (wrong) refuse(`返还里程小于借出里程：${wrong.vehicle.plate}`);
    // Runs after all rows have been checked, so one wrong reading leaves every vehicle unchanged.
    // Vehicles that are not in the submitted list stay lent and appear again next time.
    for (const { vehicle, distance } of returned) Object.assign(vehicle, { distance, isLent: false });
    return '提交成功';
  },
});

export const pages: Pages = { [address]: vehicleReturn };

export const entries: Entry[] = [{ title: '车辆返还', ico: 'returned', subject: 'equipment', url: address }];

export const english = {
  车辆返还: 'Return of vehicles',
  返还申请: 'Request for return',
  返还信息: 'Return',
  返还人: 'Returned by',
  返还日期: 'Returned on',
  车辆信息: 'Vehicles',
  车牌号: 'Number plate',
  车型: 'Type',
  返还里程: 'Kilometres',
  车况: 'Condition',
  完好: 'Good',
  需保养: 'Needs a service',
  需维修: 'Needs a repair',
  没有待返还的车辆: 'There are no vehicles to return',
  该车辆已返还: 'The vehicle was returned already',
  返还里程小于借出里程: 'It had more kilometres when it was lent',
  '确定要删除当前车辆信息吗？': 'Remove this vehicle from the return?',
};
