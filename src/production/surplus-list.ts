/**
 * What is left of the material that was taken for production. Each line has a button that puts it into the form which has
 * opened the list.
 */
import type { CardRule, Step } from '@/cards/card-rules';
import { plainLine, textIn, title, withPlaces, withZero } from '@/cards/card-steps';
import { cardsByColumns, firstColumns } from '@/cards/column-cards';
import type { MakeCards } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { codeEnvelope } from '@/document/code-envelope';
import { fixedDecimals } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, runAndStay } from '@/frame/reply-steps';
import type { ListPage } from '@/list/list-page';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { inTurn } from '@/shell/in-turn';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { ListView, PageDocument } from '@/shell/page-document';

const list = () => window.newApp as ListPage;

// Cards

/** Texts may name other cells of their row. */
const withNamedCells: Step = ({ item, name, cell }) => {
  item.dbname = name;
  item.text = fillTemplate(textIn(item), (column) => textOf(cell(column)));
};

const opensRow: Step = ({ card, item }) => {
  const { url } = card.sourceData;
  Object.assign(item, { type: 'html', url: url && window.getvirurl(url) });
};

/** The last column holds the buttons of its row. */
const buttonsIn =
  (caption?: string): Step =>
  ({ card, item }) => {
    const buttons = parseJson<({ url?: string } | null)[]>(item.text);
    if (!Array.isArray(buttons)) return true;
    for (const button of buttons) {
      if (button) card.buttons.push({ caption, url: button.url, type: 'panel', text: '&nbsp;' });
    }
    return true;
  };

const rulesFor = ({ showmaps }: ListView): CardRule[] => {
  const last = (showmaps?.length ?? 0) - 1;
  const { text } = (showmaps?.[last] ?? {}) as { text?: string };
  return [
    [{}, withZero, withNamedCells],
    [{ at: 0 }, opensRow, title],
    [{ at: last }, buttonsIn(text)],
    [{ caption: '数量' }, withPlaces(Number)],
    [{}, plainLine],
  ];
};

export const surplusCards: MakeCards<ListPage> = (answer, page) => {
  page.selectProCb = 'MobileReturnMaterial';
  page.searchData.canScan = true;
  return 'headers' in answer ? cardsByColumns(rulesFor(answer), firstColumns)(answer, page) : undefined;
};

// The bar at the foot

/** Counts one more line that the form has got; the list starts with none. */
export function countAdded(document?: PageDocument): void {
  const { bottomBtns, qvml } = list();
  const places = Number((document ?? qvml).header?.numberbit) || 0;
  const { nums } = bottomBtns.proInfo ?? {};
  const count = isEmpty(nums) ? 0 : Number(nums) + 1;
  list().bottomBtns = {
    proInfo: { nums: fixedDecimals(count, places), price: '' },
    btn: { ...bottomBtns.btn, caption: `${t('选好了')}(${Math.trunc(count)})` },
  };
}

// Searching by a code

const SEARCH_PAGE = 'MobileSurplusNumberSearchScanf.ashx';
/** Tells the server with which message it finds the list. */
const answering = (page: string) => `${page}?searckKey=${list().searchEventName}`;

export function openSearchScan(): Promise<void> | void {
  if (isBusy()) return undefined;
  const folder = changePath(storedHostUrl(), (path) => path.replace('sysa', 'sysn'));
  const url = window.getvirurl(`${folder}/uview/produce/Pages/Material/${SEARCH_PAGE}`);
  return runCommand({ url, envelope: window.getParams(), button: {} }, [
    nothingCame,
    async ({ answer }) => {
      await ui.CQVMLPageHandle(answer, answering(url));
    },
  ]);
}

const inOrder = inTurn();

/** A terminal has read a code. The server says what is to be looked for. */
export async function searchByCode(code: string): Promise<void> {
  if (!code) return;
  const url = window.getvirurl(answering(SEARCH_PAGE));
  const envelope = codeEnvelope(code, { scanType: '0' }, new Map());
  const ask = () => postWithoutAsking<PageDocument>(url, envelope, { unguarded: true });
  // The user has been told of a failure by then.
  const answer = await inOrder(ask).catch(() => undefined);
  runAndStay(answer?.body?.callback?.scripttext);
}

/** All filters end, and the list comes anew. */
export function dropFilters(): void {
  const page = list();
  page.clearSort();
  Object.assign(page.sortData, { conditionVal: '', conditionVal0: '', conditionVal1: '' });
  void page.getListData(page.getQueryCondition());
}
