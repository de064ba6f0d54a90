/** The list of materials that were returned. */
import { bareText, headRules, waitsForApproval } from '@/cards/caption-rules';
import { captioned, line, markupLink, plainButtons, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    [{ named: '派工状态', when: waitsForApproval }, captioned('创建人')],
    [{ named: '添加人员' }, markupLink, bareText, title],
    ...headRules({ titles: ['主题', '申请人'], states: ['状态'] }),
    [{ named: 'extBtn' }, plainButtons],
    [{}, line],
  ],
});
