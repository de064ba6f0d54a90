/** Where employees have been, as their phones have reported it. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Employee } from '../company/staff.ts';
import { listPage } from '../framework/list.ts';
import type { Page, Pages } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/office/pages/journey/';

interface Stop {
  place: string;
  /** In minutes since midnight. */
  at: number;
  explain?: string;
  pictures?: string[];
}

interface Journey {
  id: number;
  by: Employee;
  date: string;
  stops: Stop[];
  isOver: boolean;
}

const places = [
  '苏州市工业园区星湖街328号',
  '昆山市玉山镇城北中路1288号',
  '无锡市新吴区长江南路35号',
  '常州市武进区湖塘镇延政中路16号，二号门对面的装卸平台',
  '南通市崇川区工农路488号',
  '上海市嘉定区曹安公路4800号',
];
const reports = [
  { explain: '客户不在，约好下午再来', pictures: ['/erp/pictures/paper.svg'] },
  {},
  { explain: '已送达，客户签收', pictures: ['/sysa/pictures/box.svg', '/sysa/pictures/paper.svg'] },
];

const COUNT = 64;

function journey({ staff }: Company, place: number): Journey {
  const start = 480 + (place % 7) * 25;
  const isOver = place > 2;
  const count = 3 + (place % 3);
  const stops = Array.from({ length: count }, (_, at) => ({
    place: places[(place + at) % places.length]!,
    at: start + at * (40 + (place % 5) * 7),
    ...(at > 0 && reports[(place + at) % reports.length]),
  }));
  return {
    id: place + 1,
    by: staff[(place * 5) % 24]!,
    date: day(-Math.floor(place / 3)),
    stops,
    isOver,
  };
}

const journeys = records((company) => Array.from({ length: COUNT }, (_, place) => journey(company, place)));

const timeOf = (minutes: number) =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');
const startOf = ({ stops }: Journey) => stops[0]!;
const endOf = ({ stops, isOver }: Journey) => (isOver ? stops[stops.length - 1] : undefined);

function duration(one: Journey): string {
  const end = endOf(one);
  if (!end) return '';
  return `全程：${timeOf(end.at - startOf(one).at)}`;
}

const list = listPage<Journey>({
  title: '行动轨迹列表',
  rows: ({ company }) => journeys(company),
  search: ({ by, stops }) => [by.name, ...stops.map(({ place }) => place)],
  sort: ['StartDate', 'Name'],
  filters: [{ dbname: 'Day', title: '日期', value: ({ date }) => date, range: 'dates' }],
  columns: [
    { dbname: 'ord', caption: '编号', value: ({ id }) => id },
    { dbname: 'Name', caption: '人员', value: ({ by }) => by.name },
    { dbname: 'PrevData', caption: '状态', value: ({ isOver }) => (isOver ? '已完成' : '进行中') },
    { dbname: 'StartAddr', caption: '出发地点', value: (one) => startOf(one).place },
    {
      dbname: 'StartDate',
      caption: '出发时间',
      value: (one) => `${one.date} ${timeOf(startOf(one).at)}`,
    },
    { dbname: 'During', caption: '总时长', value: duration },
    { dbname: 'EndAddr', caption: '到达地点', value: (one) => endOf(one)?.place ?? '' },
    {
      dbname: 'EndDate',
      caption: '到达时间',
      value: (one) => (endOf(one) ? `${one.date} ${timeOf(endOf(one)!.at)}` : ''),
    },
  ],
});

const track: Page = (request) => {
  const one = request.named(journeys(request.company), 'lineID');
  if (!one) return { Code: 404, Message: '该行程已被删除' };
  const Data = one.stops.map((stop) => ({
    time: `${one.date}T${timeOf(stop.at)}:00`,
    LocationType: stop === startOf(one) ? 0 : stop === endOf(one) ? 1 : 2,
    AddressName: stop.place,
    explain: stop.explain ?? '',
    ImageUrl: stop.pictures ?? null,
  }));
  return { Code: 200, Data };
};

export const pages: Pages = { [`${folder}LineList.ashx`]: list, [`${folder}ListOfLine.ashx`]: track };

export const entries: Entry[] = [
  {
    title: '行动轨迹',
    ico: 'moving',
    url: `${folder}LineList.ashx`,
    count: (company) => journeys(company).length,
    unit: '次',
  },
];

export const english = {
  行动轨迹: 'Journeys',
  次: 'journeys',
  行动轨迹列表: 'Journeys of employees',
  轨迹信息: 'Track',
  出发时间: 'Start',
  全程: 'Took',
  该行程已被删除: 'This journey has been deleted',
};
