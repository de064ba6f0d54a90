/** Dates as fields hold them, and the host's picker for them. */
import { parseJson } from '@/shell/json';
import type { Field } from '@/shell/page-document';
import type { DateRequest } from '@/shell/services';
import type { FieldControl } from './field-control';
import { findLater } from './present-fields';

type DateFormat = DateRequest['type'];

export interface DateRecord extends Field {
  /** What of a date the field holds. */
  dateui?: string;
  /** The earliest and the latest date that can be picked; in a range, the chosen ones. */
  startV?: string;
  endV?: string;
  /** The form is the first step of a claim for expenses. */
  isBxFirst?: boolean;
}

const MINUTE = 'yyyy-MM-dd HH:mm';
const SECOND = 'yyyy-MM-dd HH:mm:ss';

/** Where a record names several kinds, the first one here counts. */
const formats: [kind: string, format: DateFormat][] = [
  ['date', 'yyyy-MM-dd'],
  ['datetime', SECOND],
  ['time', 'HH:mm'],
  ['month', 'yyyy-MM'],
];

/** The details of a type name the kind, some of them in any case. */
function detailedFormat(kind = ''): DateFormat {
  if (/^datetime$/i.test(kind)) return SECOND;
  if (/^dateminute$/i.test(kind)) return MINUTE;
  return kind === 'time' ? 'HH:mm' : 'yyyy-MM-dd';
}

export function dateFormat({ typejson, type, dateui }: DateRecord): DateFormat {
  if (typejson) return detailedFormat(parseJson<DateRecord>(typejson)?.dateui);
  const known = formats.find(([kind]) => kind === type || kind === dateui);
  return known?.[1] ?? (dateui === 'dateminute' ? MINUTE : 'yyyy-MM-dd');
}

/** The milliseconds of a local time; nothing for a text that is none. Not all browsers read months and parts of seconds. */
export function timeOf(text: unknown): number | undefined {
  const date = String(text ?? '')
    .trim()
    .replace(/-/g, '/')
    .replace(/^\d{4}\/\d{1,2}$/, '$&/01')
    .replace(/(:\d+:\d+)\.\d+/, '$1');
  const isTimeOfDay = /^\d{1,2}:\d/.test(date);
  const time = Date.parse(isTimeOfDay ? `${new Date().toDateString()} ${date}` : date);
  return Number.isNaN(time) ? undefined : time;
}

/** Lets the user pick a date for a field. */
export function pickDate<Control extends FieldControl>(
  control: Control,
  request: DateRequest,
  take: (control: Control, date: string) => void,
): void {
  const find = findLater(control);
  window.nativeDate.selectDate(request, (date) => {
    const field = find();
    if (field) take(field, date);
  });
}
