import type { Field } from '../../src/shell/page-document.ts';
import { field, hidden, link, mobile, tells, text } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

/** Where goods can be delivered. */
export const places = [
  { id: 1, title: '江北仓库', receiver: '陈建国', mobile: '13900002011', address: '江北工业园3号路18号' },
  {
    id: 2,
    title: '临港工厂',
    receiver: '林晓燕',
    mobile: '13900002012',
    address: '临港新城7号路102号，二号门',
  },
];
const placeOf = (id: string) => places.find((place) => String(place.id) === id);

/** The address of a place, as a card. */
export function addressCard(id: string): Field {
  const place = placeOf(id);
  const names = ['Receiver', 'Mobile', 'AllAddress', 'IsTelDefault'];
  const row = place && [place.receiver, place.mobile, place.address, place.id === 1 ? 1 : ''];
  return field('listview', 'addresslist', '送货地址', '', {
    listview: { id: 'addresslist', headers: names.map((dbname) => ({ dbname })), rows: row ? [row] : [] },
  } as Partial<Field>);
}

/** Several things out of a list, which are chosen on another page. */
function several(
  saved: Saved,
  dbname: string,
  title: string,
  list: readonly { id: number; title: string }[],
  url: string,
  more?: Partial<Field>,
): Field {
  const value = saved.value(dbname);
  const titles = value.split(',').flatMap((id) => list.find((one) => String(one.id) === id)?.title ?? []);
  return link(dbname, title, titles.length ? { id: value, title: titles.join(',') } : undefined, url, more);
}

/** Fields that take their value from the phone, from a scan or from another page. */
export const contact = (saved: Saved): Field[] => [
  link('place', '送货地点', placeOf(saved.value('place')), 'Places.ashx'),
  addressCard(saved.value('addressID', '1')),
  link('addressID', '选择送货地址', placeOf(saved.value('addressID', '1')), 'Places.ashx', {
    ...tells('AddressChange'),
    visible: false,
    nshow: false,
  }),
  text('address', '地址', saved.value('address')),
  hidden('Latitude', saved.value('Latitude')),
  hidden('Longitude', saved.value('Longitude')),
  text('Receiver', '收货人', saved.value('Receiver')),
  mobile('Mobile', '联系电话', saved.value('Mobile')),
  text('person', '姓名', saved.value('person')),
  text('pym', '拼音码', saved.value('pym')),
  text('express', '快递单号', saved.value('express'), {
    unit: '<a onclick="getIntoExpressOrderScanfPage()">扫描</a>',
  }),
  text('xlh', '序列号', saved.value('xlh'), {
    autocomplete: { barico: 1, barevent: { callback: 'url:SerialNumbers.ashx' } },
  }),
  text('Xlh', '出库序列号', saved.value('Xlh'), {
    autocomplete: { barico: 1, barevent: { callback: 'url:StoredSerialNumbers.ashx' } },
  }),
  field('textbox', 'CaigouTitle', '采购主题', '查看本单', {
    canjump: 1,
    jumpurl: '/../sysn/view/samples/FieldsRead.ashx',
  } as Partial<Field>),
  several(
    saved,
    'colleagues',
    '参与同事',
    saved.staff.map(({ id, name }) => ({ id, title: name })),
    '../office/staff/StaffChoice.ashx',
  ),
  several(saved, 'stores', '可用仓库', saved.warehouses, '../store/warehouse/WarehouseChoice.ashx'),
  several(saved, 'moves', '相关调拨', saved.moves, '../stock/pages/kumovemanage/KuMoveList.ashx', {
    autocomplete: { ismulti: 1 },
  }),
  // A place in a warehouse can be scanned. The page is told which one the field holds.
  several(
    saved,
    'location',
    '存放库位',
    saved.locations,
    '../stock/Pages/WareHouse/MobileWareHousePositionChoose.ashx?chosen={@location}',
  ),
];

export const english = {
  出库序列号: 'Serial numbers going out',
  送货地点: 'Place of delivery',
  选择送货地址: 'Select an address',
  查看本单: 'View this form',
  参与同事: 'Colleagues',
  可用仓库: 'Warehouses to use',
  相关调拨: 'Related moves',
  存放库位: 'Storage location',
};
