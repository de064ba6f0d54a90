/** The page on which the plan of a day is read. What of it stands where goes by the captions of groups and fields. */
import type { RowTable } from '@/cards/card';
import { openAddress } from '@/frame/server-links';
import { addressValue, serverOrigin } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { getDiffTime, getWeekTime } from './plan-dates';
import { PlanDetail } from './plan-detail';
import { planStatus } from './plan-status';

/** What a block shows, with the caption of its group where that stands over it. Private scripts change blocks. */
interface Block<Shown = Field> {
  caption?: string;
  subArr: Shown;
}

const isNamed = (caption: string | undefined, ...names: string[]) =>
  names.some((name) => caption === t(name));

const isStart = ({ id, caption }: Field) => id === 'date1' || isNamed(caption, '开始时间');
const isEnd = ({ id, caption }: Field) => id === 'date2' || isNamed(caption, '截止时间');

const firstField = ({ fields: [field] }: Group): Field => field ?? {};
const tableOf = ({ fields: [field] }: Group) => field?.source?.table as RowTable | undefined;

const rowsOf = (table?: RowTable) => (table?.rows?.length ? table.rows : '');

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

/** From when to when the plan goes, and how long that is. */
function timeLine(times: Block[]) {
  const textOf = (isWanted: (field: Field) => boolean) =>
    String(times.find(({ subArr }) => isWanted(subArr))?.subArr.text ?? '');
  const [start, end] = [textOf(isStart), textOf(isEnd)];
  return {
    startTime: momentOf(start),
    endTime: momentOf(end),
    cha: start && end && getDiffTime(end, start),
  };
}

export class DayPlan extends PlanDetail {
  /** Who has made the plan, and who carries it out. */
  oneA: Block[] = [];
  /** When it begins and ends, and what is planned. */
  twoA: Block[] = [];
  timeObj = timeLine([]);
  thrA: Block[] = [];
  /** How far it came. */
  fourA: Block<ReturnType<typeof rowsOf>>[] = [];
  /** What there is to say of the day. */
  fiveA: Block[] = [];
  /** What the plan belongs to. */
  sixA: Block<RowTable | ''>[] = [];
  /** What superiors say of it: the fields of each review. */
  senveA: Block<Field[][] | ''>[] = [];

  override pageReady(document: PageDocument): void {
    super.pageReady(document);
    const times = this.baseFields((field) => isStart(field) || isEnd(field));
    this.oneA = this.baseFields(({ caption }) => isNamed(caption, '指派人员', '执行人员'));
    this.twoA = [...times, ...this.blocks(firstField, '计划内容')];
    this.timeObj = timeLine(times);
    this.thrA = this.baseFields(({ caption }) => isNamed(caption, '重要级别'));
    this.fourA = this.blocks((group) => rowsOf(tableOf(group)), '完成情况');
    this.fiveA = this.blocks(firstField, '当天总结');
    this.sixA = this.blocks(
      (group) => tableOf(group) ?? '',
      '关联客户',
      '关联联系人',
      '关联项目',
      '关联费用',
    );
    this.senveA = this.blocks(({ fields }) => (fields.length ? getMapping(fields) : ''), '领导评定');
  }

  private blocks<Shown>(show: (group: Group) => Shown, ...captions: string[]): Block<Shown>[] {
    const groups = (this.bill.groups ?? []).filter(({ caption }) => isNamed(caption, ...captions));
    return groups.map((group) => ({ caption: group.caption, subArr: show(group) }));
  }
  private baseFields(isWanted: (field: Field) => boolean): Block[] {
    const fields = this.blocks((group) => group.fields, '基本信息').flatMap(({ subArr }) => subArr);
    return fields.filter((field) => field.text && isWanted(field)).map((subArr) => ({ subArr }));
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
