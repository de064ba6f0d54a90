import InputSheet from '../components/InputSheet.vue';
import { ask } from '../screens.ts';
import { plugIn } from './service.ts';

interface DateRequest {
  type: string;
  title?: string;
  /** Milliseconds, as are the earliest and the latest date. */
  value?: number;
  start?: number;
  end?: number;
}

/** By format: the browser's control for it, and the part of a local ISO time that the control holds. */
const controls: Record<string, [type: string, from: number, to: number]> = {
  yyyy: ['number', 0, 4],
  'yyyy-MM': ['month', 0, 7],
  'MM-dd': ['date', 0, 10],
  'yyyy-MM-dd': ['date', 0, 10],
  'yyyy-MM-dd HH:mm': ['datetime-local', 0, 16],
  'yyyy-MM-dd HH:mm:ss': ['datetime-local', 0, 19],
  'HH:mm': ['time', 11, 16],
};

export const dateManager = plugIn('DateManager', {
  async selectDate(_page, { type: format, title, value, start, end }: DateRequest) {
    const [type, from, to] = controls[format] ?? controls['yyyy-MM-dd'];
    // Years come as their first moment in UTC.
    const iso = format === 'yyyy' ? (time: number) => new Date(time).toISOString() : localIso;
    const shown = (time?: number) => time && iso(time).slice(from, to);
    const picked = await ask<string>(InputSheet, {
      title: title || '选择日期',
      type,
      value: shown(value || Date.now()),
      min: shown(start),
      max: shown(end),
      step: format.endsWith('ss') ? 1 : undefined,
    });
    if (format === 'MM-dd') return picked.slice(5);
    // The control leaves out seconds that are zero.
    return picked.replace('T', ' ') + (format.endsWith('ss') && picked.length === 16 ? ':00' : '');
  },
});

function localIso(time: number): string {
  return new Date(time - new Date(time).getTimezoneOffset() * 60_000).toISOString();
}
