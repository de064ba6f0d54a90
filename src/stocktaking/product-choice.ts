/**
 * The list from which products join a count or its plan. Each is handed to the form as soon as it is tapped; the form
 * says whether it is new there, and the list counts.
 */
import { rowRecord } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { Step } from '@/cards/card-rules';
import { line, title, withPlaces } from '@/cards/card-steps';
import { cardsBy, type ListAnswer, listScript } from '@/cards/list-script';
import { type BillValues, layoutOf, nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { listViewText } from '@/document/list-view-text';
import { decimalText } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isSet } from '@/document/values';
import { runCommand } from '@/frame/commands';
import { noDocumentCame } from '@/frame/reply-steps';
import type { ListPage } from '@/list/list-page';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { BillRecord, Field, ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';

/** The form that the products are for. */
interface ChoosingForm {
  /** Its server page, as the list's page finds it. */
  page: string;
  title: string;
  /** What the server is told of the place in which the product was tapped. */
  cell: number;
  key: number;
}

/** A round button. Where the column has a link, it leads there; else it adds the product. */
const addButton: Step = ({ card, item, column, cell }) => {
  const link = column?.mobileui?.linkurl;
  const action = link
    ? { url: fillTemplate(link, cell, { placeholders: ['@name'], url: true }) }
    : { formathtml: 'window.SysAddNetListItemNoEdit(lvw,rowindex)' };
  return card.buttons.push({ ...item, text: '&nbsp;', type: 'panel', ...action }) > 0;
};

const makeCards = cardsBy([
  [{ column: [0, 1] }, title],
  [{ named: '操作' }, addButton],
  [{ named: '库存数量' }, withPlaces(), line],
  [{}, line],
]);

/** Each button knows its row. */
function showProducts(answer: ListAnswer, page: CardHost): void {
  if ('body' in answer || !answer.rows) return;
  void makeCards(answer, page);
  page.list.forEach(({ buttons }, rowIndex) => {
    for (const button of buttons) Object.assign(button, { rowIndex, data: answer });
  });
}

const isShown = ({ visible }: Field) => isSet(visible);

/** What the form held when it opened the list. */
function formValues(): BillValues {
  const { ui, groups = [] } = (currentWindow()?.querystring ?? {}) as BillRecord;
  const values: BillValues = new Map([['__billuiinfo', JSON.stringify(ui)]]);
  for (const field of fieldsOf(groups)) {
    const { uitype = '', listview, children, value, defvalue, text } = field;
    if (uitype === 'listview') values.set(nameOf(field), listview && listViewText(listview));
    else if (children?.length) {
      for (const child of children) values.set(nameOf(child), child.value || child.text || '');
    } else if (!['autosnbox', 'nullspace'].includes(uitype)) {
      const own = typeof value === 'number' ? decimalText(value) : value;
      values.set(nameOf(field), own || defvalue || text || '');
    }
  }
  return values.set('__uilayout', JSON.stringify(groups.map((group) => layoutOf(group, isShown))));
}

/**
 * Another product may be tapped while one is on its way. The list stays open until all are there, also when the user is
 * already leaving; of one that didn't get there, the user reads first.
 */
async function addProduct({ page, title, cell, key }: ChoosingForm, list: ListView, row: number) {
  const values = formValues();
  const added = {
    // The lines that are there already stay with the form.
    detailInfoListView: '',
    __islistview: 1,
    __lvwdbname: 'detailInfoListView',
    __lvwrowindex: row,
    __lvwcellindex: cell,
    __lvwcurrowKeyValue: key,
    __msgid: 'ListViewRowAdd',
    __syscurr_page_title: t(title),
    __ajaxsign: 1,
    __lvwcurrowdata: JSON.stringify([rowRecord(list.headers, list.rows[row] ?? [])]),
  };
  for (const [name, value] of Object.entries(added)) values.set(name, value);
  const url = window.getvirurl(page).replace('/pandian', '');
  const envelope = window.getParams(values, 'bill', 'init', 'ListViewRowAdd');
  let isThere = false;
  await runCommand({ url, envelope, button: {} }, [
    noDocumentCame,
    ({ answer }) => {
      app.sendMessage('pandian_add_row', answer);
      isThere = true;
    },
  ]);
  if (!isThere) throw new Error('The product has not joined the form');
}

export const productChoice = (form: ChoosingForm): void =>
  listScript({
    cards: showProducts,
    rowActions: { SysAddNetListItemNoEdit: (list, row) => void holdPage(addProduct(form, list, row)) },
    hooks: {
      dealButtons(document) {
        const page = window.newApp as ListPage | undefined;
        if (!page || !document?.body) return;
        const done = { id: '', dbname: '', caption: t('选好了'), type: 'confirm', style: '' };
        page.bottomBtns = { proInfo: { nums: 0, price: '' }, btn: done };
      },
    },
  });
