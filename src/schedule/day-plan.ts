/** The page on which the plan of a day is read. What of it stands where goes by the captions of groups and fields. */
import type { RowTable } from '@/cards/card';
import { openAddress } from '@/frame/server-links';
import { addressValue, serverOrigin } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import { getDiffTime, getWeekTime } from './plan-dates';
import { PlanDetail } from './plan-detail';
import { planStatus } from './plan-status';

/** What a block shows, with the caption of its group where that stands over it. */
interface Block<Shown = Field> {
  caption?: string;
  subArr: Shown;
}

const isNamed = (caption: string | undefined, ...names: string[]) =>
  names.some((name) => caption === t(name));

const isStart = ({ id, caption }: Field) => id === 'date1' || isNamed(caption, '开始时间');
const isEnd = ({ id, caption }: Field) => id === 'date2' || isNamed(caption, '截止时间');

const tableOf = ({ fields: [field] }: Group) => field?.source?.table as RowTable | undefined;

/** Cuts a list into lists of four. */
function getMapping<Item>(list: readonly Item[]): Item[][] {
  const fours: Item[][] = [];
  for (let start = 0; start < list.length; start += 4) fours.push(list.slice(start, start + 4));
  return fours;
}

/** A time as it stands under its day. */
function momentOf(text: string): { time: string; dates: string } {
  const [date = '', dates = ''] = text.split(' ');
  return { time: date && `${date} ${getWeekTime(date)}`, dates };
}

const SOURCE = /(<img [^>]*src=["'])(?![^"']*(?:http|;base64,))\/?/g;

/** The place of the field that says how far the plan has come. */
const STATUS = 6;

export class DayPlan extends PlanDetail {
  private blocks<Shown>(show: (group: Group) => Shown, ...captions: string[]): Block<Shown>[] {
    const groups = (this.bill.groups ?? []).filter(({ caption }) => isNamed(caption, ...captions));
    return groups.map((group) => ({ caption: group.caption, subArr: show(group) }));
  }
  private baseFields(isWanted: (field: Field) => boolean): Block[] {
    const fields = this.blocks((group) => group.fields, '基本信息').flatMap(({ subArr }) => subArr);
    return fields.filter((field) => field.text && isWanted(field)).map((subArr) => ({ subArr }));
  }

  /** Who has made the plan, and who carries it out. */
  get oneA() {
    return this.baseFields(({ caption }) => isNamed(caption, '指派人员', '执行人员'));
  }
  /** When it begins and ends, and what is planned. */
  get twoA() {
    const times = this.baseFields((field) => isStart(field) || isEnd(field));
    return [...times, ...this.blocks(({ fields }) => fields[0] ?? {}, '计划内容')];
  }
  get thrA() {
    return this.baseFields(({ caption }) => isNamed(caption, '重要级别'));
  }
  /** How far it came. */
  get fourA() {
    return this.blocks((group) => String(tableOf(group)?.rows?.[0]?.[0] ?? ''), '完成情况');
  }
  /** What there is to say of the day. */
  get fiveA() {
    return this.blocks(({ fields }) => fields[0]?.text ?? '', '当天总结');
  }
  /** What the plan belongs to. */
  get sixA() {
    return this.blocks(tableOf, '关联客户', '关联联系人', '关联项目', '关联费用');
  }
  /** What superiors say of it: the fields of each review. */
  get senveA() {
    return this.blocks(({ fields }) => getMapping(fields), '领导评定');
  }

  get timeObj() {
    const textOf = (isWanted: (field: Field) => boolean) =>
      String(this.twoA.find(({ subArr }) => isWanted(subArr))?.subArr.text ?? '');
    const [start, end] = [textOf(isStart), textOf(isEnd)];
    return {
      startTime: momentOf(start),
      endTime: momentOf(end),
      cha: start && end && getDiffTime(end, start),
    };
  }
  get content(): string {
    const plan = this.twoA.find(({ caption }) => caption)?.subArr;
    return this.dealHtmlValueFromServer(plan?.text);
  }
  /** How far the plan has come, in a word of the server. */
  get status() {
    const text = this.bill.groups?.[0]?.fields[STATUS]?.text;
    return { text: String(text ?? ''), kind: planStatus(text) };
  }

  /** Pictures in reviews lie at the server's root, whatever their addresses begin with. */
  reviewMarkup({ text }: Field): string {
    return this.dealHtmlValueFromServer(String(text ?? '').replace(SOURCE, `$1${serverOrigin()}/`));
  }

  /** Opens the record in the first row of a table. */
  async toOtherPage({ layout, rows }: RowTable): Promise<void> {
    const [row] = rows ?? [];
    const [path] = (layout?.url ?? '').split('{@ord}');
    if (path && row) await openAddress(`${info.hosturl}/${path}${addressValue(row[0])}`);
  }
}
