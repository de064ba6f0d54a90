/** The processes of a production document, with how far each has come, out of the rows of a list view. */
import { fillTemplate } from '@/document/templates';
import { readNumber } from '@/document/numbers';
import type { Cell, Group, ListView } from '@/shell/page-document';
import { openAddress } from './server-links';

export interface Titled {
  title: string;
  value: string | number;
}

export interface ProcessStep {
  /** The process's own page. */
  url: string;
  isopen: boolean;
  /** How much of it is done, in percent. */
  progress: number;
  gxTitle: string;
  gxType: string;
  gxDate: string;
  scUser: Titled;
  jhDate: Titled;
  wcNumber: Titled & { unit: string };
  hg: Titled & { percent: string };
  bf: Titled & { percent: string };
  fg: Titled & { percent: string };
  /** It is overdue. */
  isYQ: boolean;
}

const numberOf = (value: Cell) => readNumber(String(value ?? '')) || 0;
const rate = (value: Cell) => `${numberOf(String(value ?? '').replace('%', ''))}%`;

/** A row by the names of its columns; those that aren't shown have nothing. */
type Reader = (name: string) => Titled;

function rowReader({ headers, vheaders }: ListView, row: Cell[]): Reader {
  const columns = vheaders?.[0] ?? [];
  return (name) => {
    const column = columns.find(({ colindex }) => headers[colindex]?.dbname === name);
    return { title: column?.text ?? '', value: column ? String(row[column.colindex] ?? '') : '' };
  };
}

function stepOf(read: Reader, url: string): ProcessStep {
  const text = (name: string) => String(read(name).value);
  const amount = (name: string, percent: string) => {
    const { title, value } = read(name);
    return {
      title,
      value: title || value ? numberOf(value) : '',
      percent: text(percent) && rate(text(percent)),
    };
  };
  const done = read('wgNum');
  return {
    url,
    isopen: text('isShow') === '1',
    progress: numberOf(text('wgl')),
    gxTitle: text('WPNAME'),
    gxType: text('ISOUT'),
    gxDate: text('DATEEND'),
    scUser: read('CateId'),
    jhDate: read('PlanDateStartEnd'),
    wcNumber: {
      title: done.title,
      value: `${numberOf(done.value)}/${numberOf(text('NUMMAKE'))}`,
      unit: text('NUMUNIT'),
    },
    hg: amount('ZZSUMNUM', 'hgRate'),
    bf: amount('bfNum', 'bfRate'),
    fg: amount('fgNum', 'fgRate'),
    isYQ: text('isYq') === '1',
  };
}

export class ProcessSteps {
  listdatas: ProcessStep[] = [];
  totalProgress = '0%';

  constructor({ fields }: Group) {
    const list = fields?.[0]?.listview;
    const places = new Map(list?.headers?.map(({ dbname = '' }, place) => [dbname, place]));
    const link = list?.headers?.find(({ dbname }) => dbname === 'OPERATE')?.mobileui?.linkurl ?? '';
    for (const row of list?.rows ?? []) {
      const read = rowReader(list!, row);
      const url = fillTemplate(link, (name) => row[places.get(name) ?? -1], { url: true });
      this.listdatas.push(stepOf(read, url));
      const total = read('waWgl');
      if (total.title || total.value) this.totalProgress = rate(total.value);
    }
  }

  async toOtherPage({ url }: ProcessStep): Promise<void> {
    if (!url) return;
    await openAddress(url.includes('http') ? url : window.getvirurl(url));
  }
}
