/** The list of goods that go out. They are packed before they are sent. */
import type { Step } from '@/cards/card-rules';
import {
  button,
  captioned,
  filledLine,
  hidden,
  isFilled,
  status,
  tableAmount,
  title,
} from '@/cards/card-steps';
import { t } from '@/shell/language';
import { packingOf, packingTag } from '@/stock/packing';
import { scannedList } from '@/stock/scan-search';

/** Goods that wait to be sent wait to be packed first. */
const statusAndPacking: Step = (placing) => {
  const { card, page, cell } = placing;
  status(placing);
  const packing = packingOf(cell);
  if (!packing || packing.state === '已打包') return true;
  const last = card.status[card.status.length - 1];
  if (last?.text.includes(t('待发货'))) last.text = last.text.replace(t('待发货'), () => t(packing.state));
  else card.status.push(packingTag(packing, page));
  return true;
};

scannedList([
  [{ at: 3 }, captioned('数量'), tableAmount],
  [{ at: 5 }, captioned('申请时间')],
  [{ at: [8, 9, 10], when: ({ cell }) => (packingOf(cell)?.packed ?? NaN) <= 0 }, hidden],
  [{ at: [8, 9, 10] }, button],
  [{ at: [0, 1] }, title],
  [{ at: 6 }, statusAndPacking],
  [{ template: 'curApprover', when: (one) => one.item.text && isFilled(one) }, captioned('当前审批人')],
  [{}, filledLine],
]);
