/** Services of the host, wrapped for pages and components, and small helpers that many pages share. */
import { t } from './language';
import { callService } from './native';
import type { Field } from './page-document';

declare global {
  interface AppMembers {
    /** Shares a link; the request is JSON text. */
    Share(request: string): void;
    /** Plans a route; the request is JSON text. */
    Routing(request: string): void;
    /** The link that a column format of the server describes. */
    CLinkHtml(title?: string, address?: string, listRight?: Right, detailRight?: Right): LinkRecord;
  }
  interface PageHooks {
    /** Hands the server's print job to the host; false where there is none. */
    templatePrint(job: unknown): boolean;
  }
  interface Window {
    /** Shows a picture full screen. */
    previewImg(address: string): void;
    nativeDate: {
      /** Lets the user pick a date; nothing comes back when they cancel. */
      selectDate(request: DateRequest, answer: (date: string) => void): void;
    };
    /** The two dates of a date filter's default range. */
    getRangeFieldTime(
      range: string | null | undefined,
      field: Pick<Field, 'title'>,
    ): [start: string, end: string];
    /** Stops the page from scrolling below a layer, or lets it scroll again. */
    changeBodyScroll(stop?: boolean): void;
    /** Whether the company defined the field itself. */
    isCustomField(dbname?: string | null): boolean;
  }
}

type Right = number | string;

export interface LinkRecord {
  text?: string;
  url?: string;
  isListPower: boolean;
  isDetailsPower: boolean;
}

export interface DateRequest {
  /** The format of the answer. */
  type: 'yyyy' | 'yyyy-MM' | 'MM-dd' | 'yyyy-MM-dd' | 'yyyy-MM-dd HH:mm' | 'yyyy-MM-dd HH:mm:ss' | 'HH:mm';
  title?: string;
  /** Milliseconds, as are the limits. */
  value: number;
  /** Empty for none. */
  start?: number | '';
  end?: number | '';
}

const isGranted = (right?: Right) => right === 1 || right === '1';

export const serviceMembers = {
  Share: (request) => callService('ServiceManager', 'share', [request]),
  Routing: (request) => callService('ServiceManager', 'routing', [request]),
  CLinkHtml: (title, address, listRight, detailRight) => ({
    ...(title && { text: title }),
    ...(address && { url: window.getvirurl(address) }),
    isListPower: isGranted(listRight),
    isDetailsPower: isGranted(detailRight),
  }),
} satisfies Partial<AppMembers>;

const customFieldMarks = ['sysIcusIInheritIdIidI', '!B__SysCusmf_', '@sys_mforlist_', '!Gxbz_'];

export const serviceFunctions = {
  templatePrint(job) {
    callService('ServiceManager', 'templatePrint', [job]);
    return Boolean(window.host);
  },

  previewImg(address) {
    window.noStop();
    // One of the client's own pictures stands for a missing one.
    if (address.includes('assets/img')) ui.toast(t('暂无产品图片'));
    else callService('ServiceManager', 'QVImageView', [0, 0, 0, 0, address, '', 0, [address]]);
  },

  nativeDate: {
    selectDate: (request, answer) => callService('DateManager', 'selectDate', [request], answer),
  },

  getRangeFieldTime(range, { title = '' }) {
    const isDate = title.toLowerCase().includes(t('日期').toLowerCase());
    if (!isDate || !range?.includes(',')) return ['', ''];
    const [start = '', end = ''] = range.split(',').map((time) => /^(.*?) /.exec(time)?.[1] ?? '');
    return [start, end];
  },

  changeBodyScroll: (stop) => void document.body.classList.toggle('no-scroll', Boolean(stop)),

  isCustomField: (dbname) => customFieldMarks.some((mark) => dbname?.includes(mark)),
} satisfies Partial<Window>;
