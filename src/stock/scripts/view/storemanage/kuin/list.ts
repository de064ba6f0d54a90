/** The list of goods that come in. */
import type { Step } from '@/cards/card-rules';
import { button, captioned, filledLine, isFilled, status, tableAmount, title } from '@/cards/card-steps';
import { t } from '@/shell/language';
import { packingOf, packingTag } from '@/stock/packing';
import { scannedList } from '@/stock/scan-search';

const statusAndPacking: Step = (placing) => {
  const { card, item, page, cell } = placing;
  status(placing);
  const packing = packingOf(cell);
  if (packing && !String(item.text).includes(t('已入库'))) card.status.push(packingTag(packing, page));
  return true;
};

scannedList([
  [{ at: 3 }, captioned('数量'), tableAmount],
  [{ at: 5 }, captioned('申请时间')],
  [{ template: 'kgname' }, captioned('库管')],
  [{ at: [9, 10, 11], when: ({ field }) => !field?.text?.includes('{@') }, button],
  [{ at: [0, 1] }, title],
  [{ at: 6 }, statusAndPacking],
  [{ template: 'curApprover', when: (one) => one.item.text && isFilled(one) }, captioned('当前审批人')],
  [{}, filledLine],
]);
