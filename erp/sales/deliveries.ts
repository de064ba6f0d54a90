/**
 * Where goods are sent. `/?open=sysn/view/sales/delivery/Delivery.ashx` opens a delivery: its receiving address is
 * chosen from a list, in which addresses are added, edited and deleted.
 */
import type { Cell, Field, Group } from '../../src/shell/page-document.ts';
import type { Address } from '../company/addresses.ts';
import { day } from '../company/dates.ts';
import { call, changes, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/sales/delivery/';

const columns: Record<string, (address: Address) => Cell> = {
  id: ({ id }) => id,
  Receiver: ({ receiver }) => receiver,
  mobile: ({ mobile }) => mobile,
  phone: ({ phone }) => phone,
  zip: ({ zip }) => zip,
  address: ({ address }) => address,
  IsTelDefault: ({ isUsual }) => (isUsual ? 1 : ''),
};

const addressList = (addresses: Address[]): Field =>
  field.field('listview', 'addresslist', '收货地址', '', {
    listview: {
      id: 'addresslist',
      headers: Object.keys(columns).map((dbname) => ({ dbname })),
      rows: addresses.map((address) => Object.values(columns).map((cell) => cell(address))),
      ui: { mobileaddlinkkey: 'id' },
    },
  });

const find = ({ company }: PageRequest, id: number) => company.addresses.find((one) => one.id === id);

function groups(chosen: Address | undefined): Group[] {
  const place = chosen && { id: chosen.id, title: chosen.address };
  return [
    field.group('address', '收货地址', [
      { ...addressList(chosen ? [chosen] : []), visible: Boolean(chosen), nshow: Boolean(chosen) },
      field.link('addressID', '收货地址', place, `AddressList.ashx?chooseId=${chosen?.id ?? ''}`, {
        ...required,
        visible: !chosen,
        nshow: !chosen,
      }),
    ]),
    field.group('base', '发货信息', [
      field.date('date1', '发货日期', day(1), required),
      field.lines('intro', '备注', ''),
    ]),
  ];
}

const delivery = formPage({
  open: (request) => ({
    title: '发货登记',
    groups: groups(request.company.addresses.find(({ isUsual }) => isUsual)),
  }),
  changed(request) {
    // The chosen row comes with all its cells, the first of which is its id.
    const id = Number(request.text('addressRefreshEventbox').split(',')[0]);
    return changes(groups(find(request, id)), ['addresslist', 'addressID']);
  },
  save: (request) => (find(request, request.number('addressID')) ? '保存成功' : refuse('请选择收货地址')),
});

const list = formPage({
  open: ({ company }) => ({
    title: '收货地址选择',
    groups: [field.group('addresses', '收货地址', [addressList(company.addresses)])],
    tools: [{ dbname: 'add', cmdkey: '_url', title: '添加', url: 'Address.ashx' }],
  }),
  openLine: (request) =>
    run(request, call('app.OpenUrl', `${folder}Address.ashx?id=${request.text('__selectlistid')}`)),
  deleteLine(request) {
    const { company } = request;
    const address = find(request, request.number('keyfieldvalue')) ?? refuse('该地址已被删除');
    if (address.isUsual) refuse('默认地址不能删除');
    company.addresses = company.addresses.filter((one) => one !== address);
    return run(request, call('ui.toast', '删除成功'), call('app.RefreshPage', 'self'));
  },
});

const addressOf = (request: PageRequest) => request.named(request.company.addresses, 'id');

const editAddress = formPage({
  open(request) {
    const known = addressOf(request);
    return {
      title: known ? '地址编辑' : '地址添加',
      groups: [
        field.group('base', '收货信息', [
          field.text('Receiver', '收货人', known?.receiver ?? '', required),
          field.mobile('mobile', '手机', known?.mobile ?? ''),
          field.text('phone', '电话', known?.phone ?? ''),
          field.text('zip', '邮编', known?.zip ?? ''),
          field.lines('address', '详细地址', known?.address ?? '', required),
        ]),
      ],
    };
  },
  save(request) {
    const { company } = request;
    const [receiver = '', mobile = '', phone = '', zip = '', address = ''] = [
      'Receiver',
      'mobile',
      'phone',
      'zip',
      'address',
    ].map((name) => request.text(name));
    if (!mobile && !phone) refuse('请填写手机或电话');
    const entered = { receiver, mobile, phone, zip, address };
    const known = addressOf(request);
    if (known) Object.assign(known, entered);
    else company.addresses.push({ id: company.nextId(), ...entered, isUsual: false });
    return run(request, call('ui.toast', '保存成功'), call('app.RefreshPage', 'opener'), call('ui.close'));
  },
});

export const pages: Pages = {
  [`${folder}Delivery.ashx`]: delivery,
  [`${folder}AddressList.ashx`]: list,
  [`${folder}Address.ashx`]: editAddress,
};

export const entries: Entry[] = [
  { title: '发货登记', ico: 'shipping', url: 'sysn/view/sales/delivery/Delivery.ashx' },
];

export const english = {
  发货登记: 'Delivery',
  发货信息: 'About the delivery',
  发货日期: 'Day of the delivery',
  收货地址: 'Receiving address',
  地址添加: 'New address',
  地址编辑: 'Edit the address',
  详细地址: 'Address in full',
  请填写手机或电话: 'Enter a mobile number or a telephone number',
  请选择收货地址: 'Choose a receiving address',
  默认地址不能删除: 'The default address stays',
  该地址已被删除: 'This address has been deleted',
};
