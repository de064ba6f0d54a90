import type { Step } from '@/cards/card-rules';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';

const server = '/SYSN/uview/finace/Pages/MobilePhone/NoteFolder/';

/** A folder is a line that can be edited, and deleted if its row says so. */
const folder: Step = ({ card, item, cell }) => {
  const id = textOf(cell('id'));
  const isDeletable = textOf(cell('deletebtn')) === '1';
  Object.assign(card.sourceData, { url: '', hasPower: true });
  return (
    card.fields.push({
      ...item,
      editurl: `${server}FolderAdd.ashx?fromId=${id}`,
      deleteurl: isDeletable ? `${server}FolderList.ashx?fromId=${id}&__msgid=DeleteFolder` : '',
    }) > 0
  );
};

listScript({ cards: [[{ named: '发票夹名称' }, folder]] });
