/** Employees ask for vehicles of the company, after a look at which are free. */
import { day } from '../company/dates.ts';
import {
  drivers,
  kinds,
  periods,
  usesOn,
  type Vehicle,
  type VehicleApplication,
  vehicleApplications,
  vehicles,
  type VehicleUse,
} from '../company/vehicles.ts';
import { call } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, input, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, type Column, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/office/pages/vehicle/';
const form = 'CarUseMobileAdd.ashx';
const choice = 'CarUseMobileSearchList.ashx';

// The application

const named = ({ company }: PageRequest, id: number) => vehicles(company).find((one) => one.id === id);
const staffOptions = (request: PageRequest) =>
  drivers(request.company).map(({ id, name }) => ({ n: name, v: id }));

type Line = VehicleUse & { id: number };

const picker = { callback: `url:${choice}?choose=1` };
const columns = (request: PageRequest): DetailColumn<Line>[] => [
  input('CarUseOrderNUmber', '', ({ id }) => `车辆${id}`, { uitype: 'lvwindexcol' }),
  carried('CarId', ({ vehicle }) => vehicle),
  input('CarCode', '用车', ({ vehicle }) => named(request, vehicle)?.title ?? '', {
    uitype: 'linkbox',
    autocomplete: { keyevent: picker, barevent: picker },
    ...required,
  }),
  input('UseDriver', '驾驶员', ({ driver }) => driver, {
    uitype: 'selectbox',
    source: { options: staffOptions(request) },
    ...required,
  }),
];

const changed = (request: PageRequest) => request.named(vehicleApplications(request.company));

const overlaps = (one: number, other: number) => one === other || one === 3 || other === 3;

function readUses(request: PageRequest, date: string, period: number): VehicleUse[] {
  const own = changed(request);
  const uses = readList(request.text('VehicleDetailsLvw')).map(({ CarId, UseDriver }) => {
    const vehicle = named(request, Number(CarId)) ?? refuse('请选择车辆');
    const isTaken = usesOn(request.company, date, vehicle.id).some(
      (one) => one !== own && overlaps(one.period, period),
    );
    if (isTaken) refuse(`该时段已被占用：${vehicle.title}`);
    return { vehicle: vehicle.id, driver: Number(UseDriver) };
  });
  if (new Set(uses.map(({ vehicle }) => vehicle)).size < uses.length) refuse('请勿重复选择车辆');
  return uses;
}

const application = formPage({
  open(request) {
    const one = changed(request);
    const lines = (one?.uses ?? []).map((use, place) => ({ ...use, id: place + 1 }));
    return {
      title: one ? '用车申请修改' : '用车申请添加',
      groups: [
        field.group('base', '基本信息', [
          field.text('Reason', '用车事由', one?.reason ?? '', required),
          field.date('UseDate', '用车日期', one?.date ?? day(1), required),
          field.select('Period', '用车时段', one?.period ?? 1, field.options(periods), required),
        ]),
        field.group('details', '用车明细', [
          detailList('VehicleDetailsLvw', '用车明细', columns(request), new OpenLines('', lines)),
        ]),
      ],
    };
  },
  save(request) {
    const known = vehicleApplications(request.company);
    const [date, period] = [request.text('UseDate'), request.number('Period')];
    const one: VehicleApplication = {
      id: known.length + 1,
      by: request.company.user,
      ...changed(request),
      reason: request.text('Reason'),
      date,
      period,
      uses: readUses(request, date, period),
      state: '待审批',
    };
    const place = known.findIndex(({ id }) => id === one.id);
    known.splice(place < 0 ? 0 : place, place < 0 ? 0 : 1, one);
    return '提交成功';
  },
});

const titleOf = (list: readonly { id: number; title: string }[], id: number) =>
  list.find((one) => one.id === id)?.title ?? '';

const applications = listPage<VehicleApplication>({
  title: '用车申请',
  rows: ({ company }) => vehicleApplications(company),
  search: ({ by, reason }) => [by.name, reason],
  link: `${form}?ord={@ID}`,
  power: 'CanChange',
  tools: [addButton(form)],
  columns: [
    { dbname: 'Applicant', caption: '添加人员', value: ({ by }) => by.name, more: { remark: '@Reason' } },
    {
      dbname: 'UseDate',
      caption: '用车时间',
      value: ({ date, period }) => `${date} ${titleOf(periods, period)}`,
    },
    {
      dbname: 'Cars',
      caption: '汽车信息',
      value: ({ uses }, request) =>
        uses.map(({ vehicle }, place) => `车辆${place + 1},${named(request, vehicle)?.title};`).join(''),
    },
    { dbname: 'Status', caption: '状态', value: ({ state }) => state },
    { dbname: 'Reason', value: ({ reason }) => reason },
    { dbname: 'CanChange', value: ({ state }) => Number(state === '待审批') },
    { dbname: 'ID', value: ({ id }) => id },
  ],
});

// The vehicles

function readDay(request: PageRequest): string {
  const conditions = request.json<{ n: string; v: string }[]>('__SearchDatas') ?? [];
  return conditions.find(({ n }) => n === 'UseTime')?.v ?? day(0);
}

function usage({ id }: Vehicle, request: PageRequest): string {
  const date = readDay(request);
  return usesOn(request.company, date, id)
    .map(({ period, state }) => {
      const { from, to } = periods[period - 1]!;
      return `${date} ${from}--${date} ${to},${state === '待审批' ? '待审批' : '占用'};`;
    })
    .join('');
}

/** Behind the button by which a form gets the vehicle. */
const chooses = ({ id, title, driver }: Vehicle) =>
  `Script:${call('selectCarBack', { CarId: id, CarName: title, CarDriverId: driver.id })}`;

const state: Column<Vehicle> = {
  dbname: 'State',
  caption: '车辆状态',
  value: ({ isInService }) => (isInService ? '未完成保养' : ''),
};
const button: Column<Vehicle> = {
  dbname: 'extBtn',
  caption: 'extBtn',
  value: (vehicle, { query }) =>
    query.has('choose') && !vehicle.isInService
      ? JSON.stringify([{ text: '选用', url: chooses(vehicle) }])
      : '',
};

const byDay: Column<Vehicle>[] = [
  { dbname: 'CarName', caption: '车牌号', value: ({ title, kind }) => `${title} ${titleOf(kinds, kind)}` },
  { dbname: 'Usage', caption: '用车情况', value: usage },
  state,
  button,
];
const inDetail: Column<Vehicle>[] = [
  { dbname: 'CarName', caption: '车牌号', value: ({ title }) => title },
  { dbname: 'Kind', caption: '车型', value: ({ kind }) => titleOf(kinds, kind) },
  { dbname: 'Seats', caption: '座位数', value: ({ kind }) => kinds[kind - 1]!.seats },
  { dbname: 'Driver', caption: '驾驶员', value: ({ driver }) => driver.name },
  { dbname: 'Serviced', caption: '上次保养', value: ({ serviced }) => serviced },
  state,
  button,
];

const list: Page = (request) => {
  const isChoice = request.query.has('choose');
  const address = (kind: 'day' | 'details') => `${choice}?${kind}=1${isChoice ? '&choose=1' : ''}`;
  return listPage<Vehicle>({
    title: isChoice ? '选用车辆' : '车辆管理',
    rows: ({ company }) => vehicles(company),
    search: ({ title, driver }) => [title, driver.name],
    columns: request.query.has('details') ? inDetail : byDay,
    filters: [
      { dbname: 'Kind', title: '车型', value: ({ kind }) => kind, options: field.options(kinds) },
      { dbname: 'Plate', title: '车牌号', value: ({ title }) => title },
    ],
    tabs: () => [
      { title: '用车情况', url: address('day') },
      { title: '车辆信息', url: address('details') },
    ],
  })(request);
};

export const pages: Pages = {
  [folder + form]: application,
  [`${folder}CarUseMobileList.ashx`]: applications,
  [folder + choice]: list,
};

export const entries: Entry[] = [
  {
    title: '车辆管理',
    ico: 'vehicle',
    url: folder + choice,
    count: (company) => vehicles(company).length,
    unit: '辆',
  },
  { title: '用车申请', ico: 'schedule', url: `${folder}CarUseMobileList.ashx` },
];

export const english = {
  车辆: 'Vehicle ',
  车辆1: 'Vehicle 1',
  用车车辆: 'Add a vehicle',
  用车: 'Vehicle',
  驾驶员: 'Driver',
  用车申请: 'Requests for vehicles',
  用车申请添加: 'New request for vehicles',
  用车申请修改: 'Change the request for vehicles',
  用车事由: 'What for',
  用车日期: 'Day',
  用车时段: 'Part of the day',
  用车时间: 'When',
  用车明细: 'Lines of vehicles',
  上午: 'Morning',
  下午: 'Afternoon',
  全天: 'Whole day',
  提交了: ' asks for: ',
  汽车信息: 'Vehicle data',
  请选择车辆: 'Choose a vehicle',
  请勿重复选择车辆: 'Choose each vehicle only once',
  该时段已被占用: 'In use at that time',
  车辆管理: 'Vehicles',
  选用车辆: 'Choose a vehicle',
  选用: 'Choose',
  用车情况: 'Use',
  车辆状态: 'Vehicle status',
  未完成保养: 'Being serviced',
  座位数: 'Seats',
  上次保养: 'Last service',
  轿车: 'Car',
  商务车: 'Van',
  厢式货车: 'Lorry',
  辆: 'vehicles',
  空闲: 'Free',
  占用: 'In use',
  选择日期: 'Choose a day',
  '正在加载车辆数据，请勿频繁点击查询': 'The vehicles are loading. Please wait a moment',
};
