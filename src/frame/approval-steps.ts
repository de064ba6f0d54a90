/** The approval records of a bill, as steps to read. */
import { titleHolds } from '@/document/titles';
import { cellContent } from '@/document/cells';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, Field, Group, ListView, SourceTable } from '@/shell/page-document';
import type { ApprovalStep } from './StepBar.vue';

/** The page that shows them. */
interface BillPage extends PageRoot {
  /** "listview" for a document of the current server interface, "source" for one of the older. */
  pageType: string;
}

/** The texts start empty, since several columns may write into one. */
export interface RecordedStep extends ApprovalStep {
  id: number;
  /** The stage, with the person in brackets. */
  handleUser: string;
  handleTime: string;
  /** What was decided, and about how much. */
  handleResult: string;
  handleOpinion: string;
}

export const isApprovalGroup = ({ caption, title }: Group): boolean =>
  [caption, title].some((name) => titleHolds(name, '审批记录') || titleHolds(name, '审核信息'));

/** What a column says of a step. */
type Part = 'time' | 'stage' | 'person' | 'opinion' | 'amount' | 'result' | 'signature';

const write: Record<Part, (step: RecordedStep, text: string) => void> = {
  time: (step, text) => (step.handleTime = text),
  stage: (step, text) => (step.handleUser = text + step.handleUser),
  person: (step, text) => (step.handleUser += `(${text})`),
  opinion: (step, text) => (step.handleOpinion = text),
  amount(step, text) {
    if (text) step.handleResult += `   ¥${text}`;
  },
  result(step, text) {
    step.handleResult = text + step.handleResult;
    step.type = typeOf(window.loadChineseWord(text));
  },
  signature(step, text) {
    if (text) step.sign = `${storedHostUrl()}/${text}`;
  },
};

function typeOf(result: string): number {
  const holds = (...words: string[]) => words.some((word) => result.includes(word));
  if (holds('未', '不同意', '不通过')) return 0;
  if (holds('通过', '同意')) return 1;
  return holds('否', '退', '拒') ? 2 : 3;
}

interface Column {
  part: Part | undefined;
  place: number;
}

const stepsOf = (rows: readonly Cell[][] | undefined | null, columns: Column[]): RecordedStep[] =>
  (rows ?? []).filter(Boolean).map((row, place) => {
    const step: RecordedStep = {
      id: place + 1,
      handleUser: '',
      handleTime: '',
      handleResult: '',
      handleOpinion: '',
    };
    for (const { part, place } of columns) {
      if (part) write[part](step, String(cellContent(row[place]).text ?? ''));
    }
    return step;
  });

/** The approval records of a group; none where it holds others. */
export function approvalSteps(page: BillPage, group: Group): RecordedStep[] {
  if (page.pageType === 'source') return tableSteps((group.fields[0]?.source?.table ?? {}) as ApprovalTable);
  return page.pageType === 'listview' ? listSteps(listIn(page, group.fields)) : [];
}

const tableParts: Record<string, Part | undefined> = {
  date1: 'time',
  sp: 'stage',
  name: 'person',
  catename: 'person',
  intro: 'opinion',
  money1: 'amount',
  status: 'result',
  resu: 'result',
  signid: 'signature',
};

interface ApprovalTable extends SourceTable {
  cols?: { id?: string }[];
  rows?: Cell[][];
  layout?: { fields?: { text?: string }[] };
}

function tableSteps({ cols = [], rows, layout }: ApprovalTable): RecordedStep[] {
  const showsAmount = layout?.fields?.some(({ text = '' }) => text === 'money1' || text === '{@money1}');
  const columns = cols.map(({ id = '' }, place) => ({ part: tableParts[id], place }));
  return stepsOf(
    rows,
    columns.filter(({ part }) => part !== 'amount' || showsAmount),
  );
}

const captions: Record<Part, string[]> = {
  time: ['审批时间', '时间'],
  stage: ['审批阶段', '阶段', '审批级别'],
  person: ['审批人员', '人员', '审批人'],
  opinion: ['审批意见', '意见'],
  amount: ['审批金额'],
  result: ['审批结果', '结果'],
  signature: ['签名'],
};

function partNamed(caption = ''): Part | undefined {
  if (caption === 'money1') return 'amount';
  return (Object.keys(captions) as Part[]).find((part) => captions[part].some((word) => t(word) === caption));
}

function listIn({ topbar }: BillPage, fields: Field[]): ListView | undefined {
  const [first, second] = fields;
  const isReturn = topbar?.topbarTitle === t('退货详情');
  return fields.length > 1 ? (second?.listview ?? (isReturn ? first?.listview : undefined)) : first?.listview;
}

/** Signatures are hidden behind other columns, so their caption tells the column. */
function listSteps(list?: ListView): RecordedStep[] {
  const columns = (list?.vheaders?.[0] ?? []).map(({ text, colindex }, at) => {
    const part = partNamed(text);
    return { part, place: part === 'signature' ? colindex : at };
  });
  return stepsOf(list?.rows, columns);
}
