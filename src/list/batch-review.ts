/** Reviews the ticked production reports together. */
import { isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import type { ListPage } from './list-page';

/** The key of a report is the ninth cell of its row, whatever the column. */
const KEY = 8;

export async function reviewTicked({ list, qvml, report }: ListPage): Promise<void> {
  if (isBusy()) return;
  const keys = list.filter(({ checked }) => checked).map(({ sourceData }) => sourceData.row[KEY]);
  const envelope = plainEnvelope(
    {
      __BatCommandKey: 'BatchReview',
      __BatCommandTitle: t('批量审核'),
      __LvwStateView: report.listview?.viewstate,
      __LvwCheckBoxDBName: 'BatchReview',
      __msgid: 'ReportBatchHandle',
      __syscurr_cmd_text: t('批量审核'),
      __syscurr_page_title: t('工序汇报列表'),
      __ajaxsign: '1',
      __SelectKeyValues: JSON.stringify(keys),
    },
    'report',
    'init',
  );
  await runCommand({ url: qvml.url ?? '', envelope, button: {} }, [({ script }) => runScript(script)]);
}
