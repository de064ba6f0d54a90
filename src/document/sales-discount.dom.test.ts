import { reactive } from 'vue';
import { beforeEach, expect, it } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import type { Field } from '@/shell/page-document';
import { installDocumentHelpers } from './document';

const input = (dbname: string, value: Field['value'] = ''): Field => ({ dbname, value });
const values = (fields: Field[]) => Object.fromEntries(fields.map(({ dbname, value }) => [dbname, value]));

const price = () => window.newApp!.bottomTools!.info.price;

beforeEach(() => {
  openFakePage();
  installDocumentHelpers();
  Bill.dot = { money: 2, zk: 2 };
});

it('keeps form and bottom bar in step with the discount', () => {
  const posted = [input('yhtype'), input('yhmoney'), input('zk')];
  const entered = [input('c_yhtype', '0'), input('c_yhmoney', '150'), input('c_zk')];
  window.newApp = reactive({
    bill: { groups: [{ fields: [{ dbname: 'yhinfo', children: posted }] }] },
    bottomTools: { info: {}, btns: [], preferentialInfo: [{ dbname: 'yhdiv', children: entered }] },
  });
  window.dealListview = (page) => void (page.bottomTools!.info.price = '1000.00');

  window.HandleFieldFormulSales(150, 'c_yhmoney', 2);
  expect(price()).toBe('850.00');
  expect(values(posted)).toMatchObject({ yhmoney: '150.00' });

  entered[0]!.value = '1';
  window.HandleSaleWay();
  expect(entered.map(({ visible }) => visible)).toEqual([undefined, false, true]);
  expect(price()).toBe('1000.00');

  entered[2]!.value = '0.85';
  window.HandleFieldFormulSales(0.85, 'c_zk', 2);
  expect(price()).toBe('850.00');
  expect(values(posted)).toEqual({ yhtype: '1', yhmoney: '150.00', zk: '0.85' });

  // An amount is the kind 0, and that isn't nothing.
  entered[0]!.value = 0;
  window.HandleSaleWay();
  expect(values(posted)).toMatchObject({ yhtype: '0' });
  delete window.dealListview;
});

it('keeps the sheet after a save in step with the discount', () => {
  const inputs = [input('premoney', '1000'), input('yhmoney'), input('zk')];
  const fields = [
    { dbname: 'yhdiv', children: inputs },
    input('money1', '1000'),
    { children: [input('zk')] },
  ];
  const footers = { btns: [], info: { money1: '1000' } };
  const sheet = { show: true, headers: {}, isShowBottomMoney: true, body: { fields }, footers };
  window.newApp = reactive({ commitLayerData: sheet });

  inputs[2]!.value = '0.8567';
  window.HandleYHDivFormul(inputs[2]!);
  expect(values(inputs)).toEqual({ premoney: '1000', yhmoney: '140.00', zk: '0.8567' });
  expect([fields[1]!.value, footers.info.money1, fields[2]!.children![0]!.value]).toEqual([
    '860.00',
    '860.00',
    '0.86',
  ]);

  inputs[1]!.value = '200';
  window.HandleYHDivFormul(inputs[1]!);
  expect(values(inputs)).toEqual({ premoney: '1000', yhmoney: '200', zk: '1.00' });
  expect(footers.info.money1).toBe('800.00');

  // A rate has decimals, also where the company has none for discounts.
  Bill.dot.zk = 0;
  inputs[2]!.value = '0.8567';
  window.HandleYHDivFormul(inputs[2]!);
  expect(footers.info.money1).toBe('860.00');
});

it('takes off in the sheet what was entered for the kind of discount', () => {
  const inputs = [input('yhtype', 0), input('yhmoney', '0.00'), input('zk')];
  const [kind, amount, rate] = inputs as [Field, Field, Field];
  const fields = [{ dbname: 'yhdiv', children: inputs }, { children: [input('premoney', 1000)] }];
  const footers = { btns: [], info: { money1: '1000.00' } };
  const sheet = { show: true, headers: {}, isShowBottomMoney: true, body: { fields }, footers };
  window.newApp = reactive({ commitLayerData: sheet });
  const state = () => [...inputs.map(({ value }) => String(value)), footers.info.money1];
  const choose = (value: number) => {
    kind.value = value;
    window.HandleSaleType();
    return state();
  };

  // An input that wasn't shown yet is still empty.
  expect(choose(1)).toEqual(['1', '0.00', '1', '1000.00']);
  choose(0);
  amount.value = '50';
  window.HandleYHDivFormul(amount);
  expect(state()).toEqual(['0', '50', '1.00', '950.00']);
  expect(choose(1)).toEqual(['1', '0.00', '1.00', '1000.00']);
  rate.value = '0.8';
  window.HandleYHDivFormul(rate);
  expect(choose(0)).toEqual(['0', '200.00', '0.80', '800.00']);
  expect(choose(1)).toEqual(['1', '200.00', '0.80', '800.00']);
  // A plain 0 would be posted as nothing.
  choose(0);
  expect(kind.value).toBe('0');
});
