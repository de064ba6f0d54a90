/** The lists of customers. */
import type { Placing, Step } from '@/cards/card-rules';
import { anyLine, button, captioned, noEmptyLink, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { t } from '@/shell/language';

/** Customers that nobody looks after, or that wait for approval. */
const open = ['待审批客户', '客户池', '客户审批'];
/**
 * Each of these titles has its own meaning for the fifth place, so they aren't part of the group
 * above.
 */
const waiting = '待审核客户';
const kept = '已保护客户';
const review = '客户审核';

/** What is asked before a button is posted. */
const question: Step = ({ item, field }) => {
  // The remark is taken over only for a message that has an address; other items stay as they are.
  if (item.url && item.type === 'message') item.remark = field?.remark;
};

/**
 * Puts the words before the value, so "3" becomes "还剩 3".
 */
const timeLeft: Step = ({ item }) => void (item.text = t('还剩 ') + String(item.text));

/**
 * True when the page's title is none of the six above, compared in the user's language. A page
 * without a title bar is usual too.
 */
const isUsual = ({ page }: Placing) =>
  ![...open, waiting, kept, review].some((title) => page.topbar?.topbarTitle === t(title));

listScript({
  cards: [
    [{}, question, noEmptyLink],

    [{ title: open, at: 1 }, status],
    [{ title: open, at: 5 }, captioned('放弃日期')],
    [{ title: open, at: [7, 8, 9, 10] }, button],

    [{ title: waiting, at: 3 }, status],
    [{ title: waiting, at: 4 }, captioned('审核人员')],
    [{ title: kept, at: 4 }, captioned('保护期限'), timeLeft],
    [{ title: review, at: 4 }, captioned('审批人员')],
    [{ at: 4, when: isUsual }, captioned('职务')],

    [{ at: [0, 1] }, title],
    [{}, anyLine],
  ],
});
