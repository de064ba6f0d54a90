/** The bill that is packed: the page asks first, since another one clears what was packed. */
import { field } from '@/fields/field';
import { LinkControl } from '@/fields/link-control';
import LinkBox from '@/fields/LinkBox.vue';
import { specialLink } from '@/fields/special-links';
import { t } from '@/shell/language';
import type { PackingStation } from './station';

/**
 * Asks through the station instead of opening the link at once, but only while lines are packed.
 */
class PackedBill extends LinkControl {
  protected ask(): void {
    const { datas, url, cbName, defaultVal } = this;
    const { dbname = '', title = '' } = datas;
    const station = window.newApp as PackingStation;
    // With another title, or with an empty detailList, the link opens as usual. The titles are
    // compared in the user's language, as t gives them.
    const isPacking = [t('入库单'), t('出库单')].includes(title) && station.detailList.length;
    if (isPacking) void station.switchBill({ url, dbname, cbName, defaultVal });
    else super.ask();
  }
}

/**
 * The field is picked by its dbname alone; its title is looked at only when it asks.
 */
export const billLink = field(LinkControl, LinkBox, (datas) =>
  datas.dbname === 'BillTitle' ? PackedBill : specialLink(datas),
);
