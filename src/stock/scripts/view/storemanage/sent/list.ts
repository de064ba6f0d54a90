/** The list of goods that are sent to customers. */
import { button, captioned, filledLine, isFilled, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { t } from '@/shell/language';

listScript({
  cards: [
    [{ at: 5, when: ({ item }) => item.text }, ({ item }) => void (item.text = t('物流追踪'))],
    [{ at: [5, 6] }, ({ item }) => void (item.type = 'link'), button],
    [{ at: [0, 1] }, title],
    [{ at: 3 }, status],
    [{ at: 4, when: isFilled }, captioned('应发时间')],
    [{}, filledLine],
  ],
});
