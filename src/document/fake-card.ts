/** For tests: a detail card that edits these columns. */
import type { CardField, DetailCard } from './detail-rows';

export const fakeCard = (
  values: Record<string, CardField['value']>,
  more: Partial<DetailCard> = {},
): DetailCard => ({
  infos: { pName: {}, pInfos: [], pNum: {} },
  details: Object.entries(values).map(([dbname, value]) => ({ dbname, value, text: value })),
  index: 0,
  isShow: true,
  srcImg: '',
  timeStamp: '',
  isParentNode: false,
  ...more,
});
