/** A stock-in of some lines of an application: the user ticks them, and nothing else is posted. */
import { ownerOf } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import { writeEntry } from '@/document/line-formulas';
import { listViewText } from '@/document/list-view-text';
import { fixedDecimals } from '@/document/numbers';
import { saveWithApprovers } from '@/editor/approver-save';
import { plainCell } from '@/document/cells';
import { distinctStamps } from '@/editor/card-stamps';
import { updateCardCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { leaveLocations } from '@/editor/storage-locations';
import { placeScans, takeFormWarehouse } from './place-scan';
import { Sum } from '@/editor/sum';
import { type BottomButton, savingBar } from '@/frame/bottom-bar';
import { t } from '@/shell/language';
import type { ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { takeAppliedCodes } from './apply-scan';
import { decideDisplays } from './list-columns';
import { StockPage } from './stock-page';

const SUBMIT = '申请入库';

/** The quantity of the ticked lines, and their number on the button. */
function showTicked(): void {
  const { details, bottomTools } = form();
  const sum = new Sum();
  for (const position of details.ticks) {
    const { pNum } = details.cards[position]?.infos ?? {};
    if (pNum?.dbname === 'num1') sum.add(Number(pNum.value) || 0);
  }
  const places = Number(windowDocument()?.header.numberbit);
  bottomTools.info.nums = places ? fixedDecimals(sum.value, places) : sum.value;
  const button = bottomTools.btns[0] as BottomButton | undefined;
  if (button) button.text = `${t(SUBMIT)}(${details.ticks.length})`;
}

/** The text of a list, with the ticked rows alone. */
function postTicked(textOfAll: BillMembers['GetLvwData']): BillMembers['GetLvwData'] {
  return (list: ListView) => {
    // Cards have written their values into the rows by then.
    const text = textOfAll(list);
    const owner = window.newApp && ownerOf(window.newApp, list);
    if (!owner) return text;
    const rows = list.rows ?? [];
    const ticked = owner.tickedPlaces(rows);
    return listViewText(
      list,
      rows.filter((_, place) => ticked.has(place)),
    );
  };
}

/**
 * Ticks stay with their rows when cards are made anew. The list says in which column the number of a row stands; without
 * one, places count as long as there are as many rows. What a condition hides in one row stays on the others.
 */
function completeCards(cards: DetailCard[]): DetailCard[] {
  const { details } = form();
  const { rows } = details;
  const { headers = [], ui } = details.list ?? {};
  const column = headers.findIndex(({ dbname }) => dbname && dbname === ui?.mobileaddlinkkey);
  const ticked = new Set(details.ticks.map((position) => details.cards[position]?.timeStamp));
  const present = rows.filter(Boolean);
  const stamps = present.map((row, place) => ({
    timeStamp: column < 0 ? `${place}/${rows.length}` : `row ${plainCell(row[column])}`,
  }));
  const names = distinctStamps(stamps);
  cards.forEach((card, place) => {
    card.timeStamp = names[place] ?? card.timeStamp;
    card.isChecked = ticked.has(card.timeStamp);
    for (const field of [...card.details, ...card.infos.pInfos]) {
      const isDecided = field.dynattributes?.some(({ n }) => n === 'display');
      if (isDecided && field.dbname !== 'unitname') field.visible = field.display !== 'none';
    }
  });
  return cards;
}

/** Whoever approves a stock-in ticks nothing at first. */
const isApproved = () => windowDocument()?.body.bill?.ui?.title?.includes(t('审批'));

export function tickedLines(): EditorScript {
  const scan = new FormScan({ fromtype: 'kuinbill', message: 'kuinbill', asksPlainly: true });
  takeAppliedCodes(() => form().topbar.topbarTitle !== t('入库申请'));
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        // The page over the camera runs this script, too.
        if (!window.newApp) return;
        const page = form();
        scan.follow(page);
        page.clearsSerials = true;
        Bill.GetLvwData = postTicked(Bill.GetLvwData);
        page.tellsOnlyTicked = true;
        if (isApproved()) return;
        page.bottomTools = { ...savingBar(SUBMIT), isEdit: { isEdit: true, isAllSelect: false } };
        page.isEditModel = true;
        page.allPdCheck = false;
      },
      updateToolsSelect() {
        const { isEdit } = form().bottomTools;
        if (isEdit) isEdit.isAllSelect = form().allPdCheck;
        showTicked();
      },
      update: showTicked,
      dealDataAgain: completeCards,
      dealFeildAttribute: (groups) =>
        decideDisplays(groups, {
          names: ['ProductAttr1', 'ProductAttr2'],
          knowsAbsent: true,
          hides: ['unitname'],
        }),
      handleFieldFormul: writeEntry,
      confirmSp: (choice) => void saveWithApprovers(choice),
      ...placeScans({
        bill: 'kuin',
        takeWarehouse(found) {
          takeFormWarehouse(found);
          leaveLocations(form());
        },
      }),
      getIntoKwScanfPage: undefined,
    },
    commands: { 'ListView.SVR_UpdateCellsValue': updateCardCell },
  };
}
