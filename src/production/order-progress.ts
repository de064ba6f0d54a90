/** How far a production order is: its hours, its output, and its products. */
import { cellContent } from '@/document/cells';
import { readNumber } from '@/document/numbers';
import type { ChartOptions } from '@/own-pages/chart-library';
import { tipText } from '@/own-pages/chart-parts';
import { addressValue } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { openLink, OrderPage } from './order-pages';

/** A figure, or a bar that is filled by its percentage. */
export interface ProgressEntry {
  type: 'string' | 'progress';
  title: string;
  content: string;
  progress?: string;
  color: string;
}

interface ProductLine {
  title: string;
  status: string;
  /** Empty where it leads nowhere. */
  link: string;
}

/** A field with the numbers of the ring. */
type RingField = Field & { nodegroups?: { nodes?: { data?: number | string }[] | null }[] | null };

const FINISHED = '完成产量';
/** What the server's table tells, by the words of its rows. */
const figures = [
  { word: '总需工时', color: '#4acfcf' },
  { word: '已用工时', color: '#6da8ff' },
  { word: '核定产量', color: '#717fff' },
  { word: FINISHED, color: '#3aaf62' },
];
/** The row whose text is the share of the hours that are used. */
const BAR = 2;
const RING = 'ETRR';

const withoutBlanks = (text: string) => text.replace(/\s|&nbsp;/g, '');
const plainText = (markup: string) => withoutBlanks(markup.replace(/<[^>]*>/g, ''));

/** Cuts "caption：number". A caption that is the row's word alone gets its blanks back. */
function figure(text: string, word: string, color: string): ProgressEntry {
  const [caption = '', content = ''] = text.split('：');
  const title = caption === withoutBlanks(word) ? word : caption;
  return { type: 'string', title, content, color };
}

export class OrderProgress extends OrderPage {
  progressTitle = '';
  productTitle = '';
  thirdTitle = '';
  entries: ProgressEntry[] = [];
  /** How much of the output is finished, in percent, and the server page that tells more of it. */
  percent = '0';
  percentUrl = '';
  products: ProductLine[] = [];
  /** Markup of the server. */
  thirdText = '';
  ringValues: { value: number }[] = [];
  ring?: ChartOptions = undefined;

  override pageReady(document: PageDocument): void {
    super.pageReady(document);
    const [progress, products, third] = this.bill.groups ?? [];
    if (!progress || !products) return;
    this.exchangeProgrss(progress);
    this.exchangeProduct(products);
    this.thirdTitle = third?.title ?? '';
    this.thirdText = third?.fields[0]?.formathtml ?? '';
  }

  /** Reads the table that the server has written. */
  exchangeProgrss({ title = '', fields: [field] }: Group): void {
    this.progressTitle = title;
    this.entries = [];
    (field?.formathtml ?? '').split('</tr>').forEach((row, place) => {
      const [, link] = row.split('url=');
      if (link !== undefined) this.percentUrl = plainText(link).split("'")[1] ?? '';
      this.readRow(plainText(row), place);
    });
    const rings = (field?.children ?? []).filter(({ dbname }) => dbname === RING) as RingField[];
    const nodes = rings.flatMap(({ nodegroups }) => nodegroups?.[0]?.nodes ?? []);
    this.ringValues = nodes.map(({ data }) => ({ value: readNumber(data ?? 0) }));
    this.pieData();
  }

  private readRow(text: string, place: number): void {
    if (place === BAR) {
      const bar = { title: '', content: text, progress: text.replace('%', ''), color: '#4acfcf' };
      this.entries.push({ type: 'progress', ...bar });
    }
    const told = figures.find(({ word }) => text.includes(withoutBlanks(t(word))));
    if (!told) return;
    let shown = text;
    if (told.word === FINISHED) {
      const [percent = '', output = ''] = text.split('%');
      this.percent = percent.replace(`@${RING}`, '');
      shown = output;
    }
    this.entries.push(figure(shown, t(told.word), told.color));
  }

  pieData(): void {
    const hasOutput = this.ringValues.some(({ value }) => value > 0);
    this.ring = this.ringValues.length
      ? {
          color: ['#3aaf62', '#717fff'],
          tooltip: { formatter: (slice) => tipText(String((slice as { value: unknown }).value)) },
          series: {
            type: 'pie',
            radius: ['55%', '70%'],
            // Without any output the ring is grey: slices of nothing would share it evenly.
            data: hasOutput ? this.ringValues.map(({ value }) => ({ value })) : [],
            label: { show: false },
            labelLine: { show: false },
            emphasis: { label: { show: false } },
          },
        }
      : undefined;
  }

  clickPercent(): Promise<void> {
    return openLink(this.percentUrl && window.getvirurl(this.percentUrl));
  }

  exchangeProduct({ title = '', fields: [field] }: Group): void {
    const { headers = [], rows } = field?.listview ?? {};
    const { url } = parseJson<{ url?: string }>(headers[3]?.typejson) ?? {};
    const template = url ? window.getvirurl(url).replace(/@cells/g, '') : '';
    this.productTitle = title;
    this.products = (rows ?? []).map((row) => {
      const [id, name, status] = row.map((cell) => String(cellContent(cell).text ?? ''));
      return {
        title: name ?? '',
        status: status ?? '',
        link: template.replace('[ID]', () => addressValue(id)),
      };
    });
  }

  itemClick({ link }: ProductLine): Promise<void> {
    return openLink(link);
  }
}
