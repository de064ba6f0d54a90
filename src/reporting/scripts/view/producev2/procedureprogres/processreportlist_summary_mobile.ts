/** The list of reported work, of which several reports can be reviewed at once. */
import { headRules, lineRules } from '@/cards/caption-rules';
import { jsonButtons, line, rowLinkOf, withPlaces } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import type { ListPage } from '@/list/list-page';

listScript({
  cards: [
    [{ at: 0 }, rowLinkOf(1)],
    ...headRules({ titles: ['主题', '申请人'] }),
    [{ named: '按钮列', at: 7 }, jsonButtons],
    ...lineRules,
    [{ caption: '数量' }, withPlaces(Number)],
    [{}, line],
  ],
  hooks: {
    showSelectGongxu() {
      const page = window.newApp as ListPage;
      page.showListCheck = !page.showListCheck;
    },
  },
});
