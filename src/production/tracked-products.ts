/** The products of a contract, each with how much of it is planned, dispatched and in stock. */
import {
  type Amount,
  head_status,
  isTrue,
  openTracking,
  pro_status,
  shareOf,
  stateOf,
  type Tag,
} from './tracking';

export interface ProductRecord {
  ProID: Amount;
  ProName: string;
  /** It has dispatches to show. */
  IsLink?: boolean | string;
  DeadLineType: Amount;
  DeadLineText: string;
  Status: Amount;
  StatusText: string;
  /** What the contract says, and what of it has to be produced. */
  ContractNum: Amount;
  NeedNum: Amount;
  PlanNum: Amount;
  AssginNum: Amount;
  /** 1 where the own workshops produce it; else others do. */
  Role: Amount;
  InNum: Amount;
}

export interface ProductCard {
  id: Amount;
  name: string;
  isLink: boolean;
  deadline: Tag;
  state: Tag;
  caption: string;
  quantity: string;
  /** Each with how many percent it is of what has to be produced. */
  figures: { caption: string; value: Amount; share: number }[];
}

export const createProduct = (records: ProductRecord[]): ProductCard[] =>
  records.map((record) => {
    const figure = (caption: string, value: Amount) => ({
      caption,
      value,
      share: shareOf(value, record.NeedNum),
    });
    return {
      id: record.ProID,
      name: record.ProName,
      isLink: isTrue(record.IsLink),
      deadline: { text: record.DeadLineText, state: stateOf(head_status, record.DeadLineType) },
      state: { text: record.StatusText, state: stateOf(pro_status, record.Status) },
      caption: '合同数量/需生产数量',
      quantity: [record.ContractNum, record.NeedNum].join('/'),
      figures: [
        figure('已下计划', record.PlanNum),
        figure(Number(record.Role) === 1 ? '已派工' : '已委外', record.AssginNum),
        figure('已入库', record.InNum),
      ],
    };
  });

/** A tap on a product leads to its dispatches. */
export function openDispatches({ id, name, isLink }: ProductCard): void {
  if (isLink) openTracking('pg-detail', { id, pname: name });
}
