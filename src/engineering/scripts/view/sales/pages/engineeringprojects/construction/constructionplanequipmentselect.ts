/** The machines of a plan: those that are ticked go to the report on the work of a day. */
import { rounded } from '@/cards/card-steps';
import { cardsBy, listScript } from '@/cards/list-script';
import { materialRules } from '@/engineering/project-lists';
import type { ListPage } from '@/list/list-page';

const makeCards = cardsBy(materialRules(['Title'], ['ApproveBtn', 'CkBtn'], rounded));

listScript<ListPage>({
  cards(answer, page) {
    page.showListItemCheck = true;
    return makeCards(answer, page);
  },
  hooks: { listTopbarBtnSave: () => (window.newApp as ListPage).cfmBtnEvent() },
});
