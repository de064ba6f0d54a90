/** The service behind the pages that analyse companies over the years. */
import { readService } from '@/own-pages/service';
import { applicationRoot } from '@/shell/addresses';
import { stored } from '@/shell/native';

export type Id = string | number;

/** Asks for something. The order of the values is that of the service. */
export function askAnalysis<Answer extends object>(datums: Record<string, unknown>): Promise<Answer> {
  const url = `${applicationRoot()}SYSC/view/home/mobile/CentersChartApi.ashx`;
  const datas = Object.keys(datums).map((id) => ({ id, val: datums[id] }));
  const body = { action: '', cmdkey: '', datas, model: '', session: stored('session') };
  // Quick taps on the years are all served.
  return readService(url, body, { unguarded: true });
}
