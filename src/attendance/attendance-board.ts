/** The attendance board: who is there, who is late or absent, and who takes leave, in a part of the company and a period. */
import { timeOf } from '@/fields/date-picker';
import type { ChartOptions } from '@/own-pages/chart-library';
import { Loading } from '@/own-pages/loading';
import { readService } from '@/own-pages/service';
import { checkSession } from '@/own-pages/session';
import { applicationRoot } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import type { PostedValues } from '@/shell/envelope';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { DocumentHeader, FieldOption } from '@/shell/page-document';
import {
  type Analysis,
  type AttendanceKind,
  attendanceKinds,
  barOptions,
  gaugeOptions,
  ringOptions,
  type Summary,
} from './board-charts';
import { type DateRange, rangeOf } from './board-dates';
import { loadWord } from './board-texts';
import { type Department, type DepartmentRow, shownDepartments } from './departments';

type Id = string | number;

interface Named {
  Id: Id;
  Text: string;
}

interface Organisation {
  OrgList?: Department[] | null;
  DeepList?: Named[] | null;
}

const [DEPARTMENT, LEVEL] = [0, 1];

/** The service leaves out what is empty; where it needs a 0, that goes as text. */
const orZero = (value: Id) => value || '0';

const asOption = ({ Id, Text }: Named): FieldOption => ({ n: Text, v: Id });

export class AttendanceBoard {
  isReady = false;
  /** A host that draws a bar of its own opens the board with a query. */
  hasBar = !location.search;

  // What is in force
  /** The tab of the period; none once dates have been chosen. */
  period = 0;
  main_start_date = '';
  main_end_date = '';
  main_sourceType = DEPARTMENT;
  main_sourceId: Id = 0;
  reportType: Id = attendanceKinds[0]!.type;
  /** The kind of leave, overtime or field work; 0 for none. */
  searchType: Id = 0;
  fenxi_index = 0;

  // The sheet in which a part of the company and other dates are chosen
  showFilter = false;
  showTree = false;
  showBm = false;
  datesKq: DateRange = { startV: '', endV: '' };
  sourceType = DEPARTMENT;
  sourceId: Id = 0;
  /** The names of the level and of the department, of which one is chosen. */
  dataorg = { bmN: '', peo: '' };
  bmArr: FieldOption[] = [];
  private mainNames = this.dataorg;
  private departments: Department[] = [];
  private openDepartments: number[] = [];

  // The kinds of leave, overtime or field work
  showJq = false;
  jqArr: FieldOption[] = [];

  // What is shown
  summary: Summary | undefined = undefined;
  gauge: ChartOptions | undefined = undefined;
  bars: ChartOptions | undefined = undefined;
  ring: ChartOptions | undefined = undefined;
  starting = new Loading();
  summing = new Loading();
  analysing = new Loading();

  private readonly askSummary = latest();
  /** Counts what the analysis was asked for: only the newest answer is drawn. */
  private turn = 0;

  onPageLoad(): void {
    this.takeRange(rangeOf(this.period));
    document.title = loadWord('考勤工作台');
    this.isReady = true;
    void this.starting.run(() => this.begin());
  }

  private async begin(): Promise<void> {
    const options = { unguarded: true, mayBeEmpty: true };
    const answer = await postWithoutAsking<unknown>(this.address('InitData'), window.getParams({}), options);
    if (!answer || answer === '0') return window.alert(`${loadWord('数据初始化失败，请退出重新登录')}！`);
    void this.findDepartments();
    return this.refresh();
  }

  private address(action: string): string {
    return `${applicationRoot()}SYSN/json/attendance/AttendanceBoard.ashx?actionName=${action}`;
  }

  private async ask<Answer extends object>(action: string, values: PostedValues): Promise<Answer> {
    const answer = await readService<Answer & { header?: DocumentHeader }>(
      this.address(action),
      window.getParams(values),
      { unguarded: true },
    );
    // Each answer that tells of the end of the session has the host log the user out.
    return checkSession({ isNoLogin: false }, answer);
  }

  private async findDepartments(): Promise<void> {
    // The user has been told of a failure; the board stands without a choice.
    const answer = await this.ask<Organisation>('GetOrgInfo', {}).catch(console.warn);
    this.departments = answer?.OrgList ?? [];
    this.bmArr = (answer?.DeepList ?? []).map(asOption);
  }

  // Figures

  refresh(): void {
    void this.summing.run(() => this.sumUp());
    void this.analyse();
  }

  private sumUp(): Promise<void> {
    const question = this.ask<Summary>('GetAttendanceSummary', {
      SourceType: this.main_sourceType,
      SourceId: this.main_sourceId,
      StartTime: this.main_start_date,
      EndTime: this.main_end_date,
    });
    return this.askSummary(question, (summary) => {
      this.summary = summary;
      this.gauge = gaugeOptions(summary);
    });
  }

  /** What the summary counts beside those who came. */
  get counts(): { text: string; count: number }[] {
    const { CdCount = 0, ZtCount = 0, KgCount = 0 } = this.summary ?? {};
    return [
      { text: '迟到', count: CdCount },
      { text: '早退', count: ZtCount },
      { text: '旷工', count: KgCount },
    ];
  }

  get kind(): AttendanceKind {
    return attendanceKinds[this.fenxi_index]!;
  }

  /** Shows the chosen kind of attendance; what it is divided into is asked for first, where that isn't known. */
  private analyse(): Promise<void> {
    const turn = (this.turn += 1);
    const { kind } = this;
    const isNewest = () => turn === this.turn;
    return this.analysing.run(async () => {
      if (kind.isTimed && !this.jqArr.length) {
        const parts = await this.ask<Named[]>('GetAttendanceType', { AttType: this.reportType });
        if (!isNewest()) return;
        this.jqArr = parts.map(asOption);
        this.searchType = parts[0]?.Id ?? 0;
      }
      const analysis = await this.ask<Analysis>('GetReportAnalysis', {
        SourceType: orZero(this.main_sourceType),
        SourceId: orZero(this.main_sourceId),
        ReportType: this.reportType,
        SearchType: orZero(this.searchType),
        StartTime: this.main_start_date,
        EndTime: this.main_end_date,
        TopNum: 5,
      });
      if (!isNewest()) return;
      this.bars = barOptions(analysis, kind);
      this.ring = ringOptions(analysis);
    });
  }

  chooseKind(place: number): void {
    this.fenxi_index = place;
    this.reportType = String(this.kind.type);
    this.searchType = 0;
    this.jqArr = [];
    void this.analyse();
  }

  /** The chosen part of the kind; nothing where it has none. */
  get partName(): string | undefined {
    return this.jqArr.find(({ v }) => v === this.searchType)?.n;
  }
  choosePart({ v }: FieldOption): void {
    this.showJq = false;
    this.searchType = v;
    void this.analyse();
  }

  // The period and the part of the company

  private takeRange({ startV, endV }: DateRange): void {
    this.main_start_date = startV;
    this.main_end_date = endV;
  }

  choosePeriod(period: number): void {
    this.period = period;
    this.takeRange(rangeOf(period));
    this.refresh();
  }

  /** The sheet opens with what is in force. */
  openFilter(): void {
    this.datesKq = { startV: this.main_start_date, endV: this.main_end_date };
    this.sourceType = this.main_sourceType;
    this.sourceId = this.main_sourceId;
    this.dataorg = this.mainNames;
    this.showFilter = true;
  }

  resetFilter(): void {
    this.datesKq = rangeOf(0);
    this.takeScope(DEPARTMENT, 0);
  }

  private takeScope(type: number, id: Id, names: Partial<AttendanceBoard['dataorg']> = {}): void {
    this.sourceType = type;
    this.sourceId = id;
    this.dataorg = { bmN: '', peo: '', ...names };
  }

  chooseLevel({ n, v }: FieldOption): void {
    this.showBm = false;
    this.takeScope(LEVEL, v, { bmN: n });
  }

  get tree(): DepartmentRow[] {
    return shownDepartments(this.departments, this.openDepartments);
  }
  switchDepartment({ place, isOpen }: DepartmentRow): void {
    const { openDepartments: open } = this;
    this.openDepartments = isOpen ? open.filter((one) => one !== place) : [...open, place];
  }
  chooseDepartment({ NodeId, NodeText }: Department): void {
    this.showTree = false;
    this.takeScope(DEPARTMENT, String(NodeId), { peo: NodeText });
  }

  pickDate(side: keyof DateRange): void {
    const request = { type: 'yyyy-MM-dd', title: '', value: Date.now(), start: '', end: '' } as const;
    window.nativeDate.selectDate(request, (date) => (this.datesKq = { ...this.datesKq, [side]: date }));
  }

  confirmFilter(): void {
    const { startV, endV } = this.datesKq;
    if (Number(timeOf(startV)) > Number(timeOf(endV)))
      return window.alert(`${t('起始时间不能晚于结束时间')}!`);
    // The tab of a period stays marked only while its dates stand.
    const isSame = startV === this.main_start_date && endV === this.main_end_date;
    if (!isSame) this.period = -1;
    this.takeRange(this.datesKq);
    this.main_sourceType = this.sourceType;
    this.main_sourceId = this.sourceId;
    this.mainNames = this.dataorg;
    this.showFilter = false;
    return this.refresh();
  }

  /** The part of the company that is shown; empty for all of it. */
  get scopeName(): string {
    return this.mainNames.bmN || this.mainNames.peo;
  }
}
