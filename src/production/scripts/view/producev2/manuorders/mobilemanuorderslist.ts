/** The list of production orders. */
import { headRules, lineRules } from '@/cards/caption-rules';
import type { CellOf, Step } from '@/cards/card-rules';
import { line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { fillTemplate } from '@/document/templates';
import type { ColumnHeader, ListView } from '@/shell/page-document';

/** The list itself says which page opens a row. It writes the names of columns in letters of any case. */
const opensOrder: Step = ({ card: { sourceData }, page }) => {
  const columns = sourceData.cols as ColumnHeader[];
  const cell: CellOf = (name) => {
    const place = columns.findIndex(({ dbname }) => dbname?.toLowerCase() === name.toLowerCase());
    return place < 0 ? undefined : (sourceData.row[place] ?? '');
  };
  const { ui } = (page.qvml?.body.report?.listview ?? {}) as ListView & { ui?: { mobilerowurl?: string } };
  const link = ui?.mobilerowurl;
  sourceData.url = link && fillTemplate(link, cell, { placeholders: ['@name'], url: true });
  sourceData.hasPower = cell(String(columns[0]?.mobileui?.linkpower)) ?? true;
};

const drawnAsColumn: Step = ({ item, column }) => void (item.uitype = column?.uitype);

listScript({
  cards: [
    [{ at: 0 }, opensOrder],
    [{}, drawnAsColumn],
    ...headRules({ titles: ['主题', '申请人'], states: ['状态'] }),
    ...lineRules,
    [{}, line],
  ],
});
