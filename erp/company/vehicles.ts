/** The vehicles of the company, and who has asked for them on which days. */
import type { Company } from './company.ts';
import { day } from './dates.ts';
import { records } from '../framework/records.ts';
import type { Employee } from './staff.ts';

export interface Vehicle {
  id: number;
  /** Its number plate. */
  title: string;
  kind: number;
  driver: Employee;
  serviced: string;
  isInService: boolean;
}

export const kinds = [
  { id: 1, title: '轿车', seats: 5 },
  { id: 2, title: '商务车', seats: 7 },
  { id: 3, title: '厢式货车', seats: 3 },
];

const COUNT = 64;
/** Most of them are cars. */
const kindOf = (place: number) => (place % 5 < 3 ? 1 : (place % 5) - 1);

/** Some employees drive for others. */
export const drivers = ({ staff }: Company): Employee[] => staff.slice(4, 16);

export const vehicles = records((company): Vehicle[] =>
  Array.from({ length: COUNT }, (_, place) => ({
    id: place + 1,
    title: `苏E·${'DKMT'[place % 4]}${6018 + place * 37}`,
    kind: kindOf(place),
    driver: drivers(company)[place % drivers(company).length]!,
    serviced: day(-20 - place * 3),
    isInService: place % 17 === 6,
  })),
);

/** The parts of a day for which vehicles are lent. */
export const periods = [
  { id: 1, title: '上午', from: '08:00', to: '12:00' },
  { id: 2, title: '下午', from: '13:00', to: '17:30' },
  { id: 3, title: '全天', from: '08:00', to: '18:00' },
];

export interface VehicleUse {
  vehicle: number;
  driver: number;
}

export interface VehicleApplication {
  id: number;
  by: Employee;
  reason: string;
  date: string;
  period: number;
  uses: VehicleUse[];
  state: '待审批' | '审批通过';
}

const reasons = ['送货至客户现场', '接待来访客户', '外地展会布展', '设备返厂维修', '机场接机'];

export const vehicleApplications = records((company): VehicleApplication[] =>
  Array.from({ length: 300 }, (_, place) => {
    const first = (place * 7) % COUNT;
    const places = place % 4 ? [first] : [first, (first + 1) % COUNT];
    return {
      id: place + 1,
      by: company.staff[(place * 5) % company.staff.length]!,
      reason: reasons[place % reasons.length]!,
      date: day((place % 15) - 1),
      period: (place % periods.length) + 1,
      uses: places.map((at) => ({ vehicle: at + 1, driver: vehicles(company)[at]!.driver.id })),
      state: place % 4 === 1 ? '待审批' : '审批通过',
    };
  }),
);

/** Who has a vehicle on a day, or has asked for it. */
export const usesOn = (company: Company, date: string, vehicle: number): VehicleApplication[] =>
  vehicleApplications(company).filter(
    (one) => one.date === date && one.uses.some((use) => use.vehicle === vehicle),
  );
