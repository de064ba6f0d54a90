/** The work on the stages of sales projects: what waits to be done, and the stages of a project. */
import type { CardItem } from '@/cards/card';
import type { CellOf, Placing, Step } from '@/cards/card-rules';
import {
  line,
  opensRow,
  ownLink,
  pageOfRows,
  shownText,
  status,
  textIn,
  title,
  withZero,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { fillAddress } from '@/cards/row-cards';
import { t } from '@/shell/language';
import type { ColumnHeader } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';

/** What can be done with the work of a row. */
const actions: Record<string, (cell: CellOf) => CardItem> = {
  执行: (cell) => ({ url: fillAddress('ProcNode.ashx?ord={@logid}&jhtype=0', cell) }),
  审核: (cell) => ({ url: fillAddress('ProcNode.ashx?ord={@logid}&jhtype=1', cell) }),
  启动: (cell) => ({
    type: 'message',
    remark: t('确定启动此工作？'),
    params: { __msgid: 'InitLog', logid: cell('logid') },
    url: currentWindow()?.url,
  }),
};

const action: Step = ({ card, item, cell }) => {
  const text = shownText(textIn(item));
  const word = Object.keys(actions).find((word) => text === word || text === t(word));
  if (word) card.buttons.push({ caption: item.caption, text, ...actions[word]!(cell) });
  return true;
};

const rowPage = (placing: Placing): string | undefined => {
  const [first] = placing.card.sourceData.cols as ColumnHeader[];
  return first?.mobileui?.linkurl || pageOfRows(placing);
};

const markup: Step = ({ item }) => {
  if (/<[^>]+>/.test(textIn(item))) item.type = 'html';
};

/** The caption says already what the dates are. */
const planned: Step = ({ item }) => void (item.text = textIn(item).replace('计划时间： ', ''));

const progress: Step = ({ item, column }) => {
  if (column?.uitype === 'progressbar') item.uitype = 'progressbar';
};

listScript({
  cards: [
    [{}, withZero],
    [{ at: 0 }, opensRow(rowPage)],
    [{ column: 0 }, markup, title],
    [{ column: 4 }, status],
    [{ column: 6 }, action],
    [{ column: 3 }, planned],
    [{}, progress, ownLink, line],
  ],
});
