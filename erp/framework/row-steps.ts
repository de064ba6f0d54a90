import type { Company } from '../company/company.ts';
import { call, run } from './answers.ts';
import { inMarkup } from './language.ts';
import { type Page, refuse } from './page.ts';

interface Stated {
  id: number;
  state: string;
}

/** Where a button leads a record from and to, and what is asked before. */
type Steps = Record<string, [from: string, to: string, question?: string]>;

interface Buttons<Row> {
  rows(company: Company): Row[];
  steps: Steps;
  /** The server page that "查看" opens, from the application's root. */
  opens?(row: Row): string;
  /** What else a step changes. */
  done?(row: Row): void;
}

/** A list with buttons that are posted with their row. */
export const withButtons =
  <Row extends Stated>(list: Page, { rows, steps, opens, done }: Buttons<Row>): Page =>
  (request) => {
    if (request.command !== 'sys.listview.handlebtnclick') return list(request);
    const posted = request.text('buttontext');
    const label = Object.keys(steps).find((step) => inMarkup(request, step) === posted) ?? posted;
    const row = rows(request.company).find(({ id }) => id === request.number('keyfieldvalue'));
    if (label === '查看' && row && opens)
      return run(request, call('app.OpenUrl', `../../../../${opens(row)}`));
    const [from, to, question] = steps[label] ?? refuse('不支持该操作');
    if (!row?.state.includes(from)) return refuse('该记录已处理');
    if (question) request.confirm(question);
    row.state = row.state.replace(from, to);
    done?.(row);
    return run(request, call('ui.toast', `${label}成功`), call('app.RefreshPage', 'window'));
  };
