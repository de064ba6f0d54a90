/** The dispatches of a product to workshops, each with how far it is. */
import { type Amount, head_status, isTrue, openTracking, pro_status, stateOf, type Tag } from './tracking';

export interface DispatchRecord {
  WAID: Amount;
  PgTitle: string;
  /** Its processes are known. */
  IsShowWgl?: boolean | string | number;
  ProduceStatus: Amount;
  ProduceStatusTxt: string;
  ProName: string;
  ProBH: string;
  IsStop?: boolean;
  /** 1 for a dispatch to an own workshop; else it went to another company. */
  type: Amount;
  RkNum: Amount;
  NumMake: Amount;
  IsShowLeftDays?: boolean;
  LeftDaysType: Amount;
  LeftDays: Amount;
  HarvestProc: Amount;
  Wgl: Amount;
}

export interface DispatchCard {
  id: Amount;
  title: string;
  product: string;
  number: string;
  isStopped: boolean;
  isLink: boolean;
  state: Tag;
  /** In the words of the client, each for itself. */
  captions: [string, string];
  quantity: string;
  /** How long there is still time; nothing where that isn't known. */
  time?: Tag;
  /** In percent. */
  output: Amount;
  processes?: Amount;
}

export const createPgPage = (records: DispatchRecord[]): DispatchCard[] =>
  records.map((record) => ({
    id: record.WAID,
    title: record.PgTitle,
    product: record.ProName,
    number: record.ProBH,
    isStopped: Boolean(record.IsStop),
    isLink: isTrue(record.IsShowWgl),
    state: { text: record.ProduceStatusTxt, state: stateOf(pro_status, record.ProduceStatus) },
    captions: Number(record.type) === 1 ? ['派工入库数量', '加工数量'] : ['委外入库数量', '委外数量'],
    quantity: [record.RkNum, record.NumMake].join('/'),
    time: record.IsShowLeftDays
      ? { text: String(record.LeftDays ?? ''), state: stateOf(head_status, record.LeftDaysType) }
      : undefined,
    output: record.HarvestProc,
    processes: [true, 1].includes(record.IsShowWgl as never) ? record.Wgl : undefined,
  }));

/** A tap on a dispatch leads to its processes. */
export function openProgress({ id, isLink }: DispatchCard): void {
  if (isLink) openTracking('pg-progress', { id });
}
