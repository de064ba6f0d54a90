import axios from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from './fake-page';

let page: FakePage;
beforeEach(() => {
  page = openFakePage({}, {});
});

test('the host gets what pages hand over', () => {
  const job = { template: 7 };
  expect(window.templatePrint(job)).toBe(true);
  app.Share('{"url":"a"}');
  app.Routing('{"lat":0}');
  window.previewImg('http://a/b.png');
  expect(page.asked()).toEqual([
    ['templatePrint', job],
    ['share', '{"url":"a"}'],
    ['routing', '{"lat":0}'],
    ['QVImageView', 0, 0, 0, 0, 'http://a/b.png', '', 0, ['http://a/b.png']],
  ]);
  const toast = vi.spyOn(ui, 'toast').mockReturnValue();
  window.previewImg('../assets/img/none.png');
  expect(toast).toHaveBeenCalledWith('暂无产品图片');
  expect(page.asked()).toEqual([]);
});

test('the date that the user picks comes back', () => {
  const picked = vi.fn();
  const request = { type: 'yyyy-MM', value: 0 } as const;
  window.nativeDate.selectDate(request, picked);
  const [id, sent] = page.sent();
  expect(sent).toEqual(request);
  page.answer(id, { message: '2024-05' });
  expect(picked).toHaveBeenCalledWith('2024-05');
});

const range = (text: string | null, title = '签订日期') => window.getRangeFieldTime(text, { title });

test('the default range of a date filter', () => {
  expect(range('2024-01-01 00:00:00,2024-01-31 23:59:59')).toEqual(['2024-01-01', '2024-01-31']);
  expect(range('2024-01-01 00:00:00,2024-01-31')).toEqual(['2024-01-01', '']);
  for (const empty of [range('2024-01-01 00:00'), range(null), range('1 a,2 b', '金额')])
    expect(empty).toEqual(['', '']);
});

test.each([
  ['item@sys_mforlist_1', true],
  ['Field_1', false],
  [null, false],
])('a field named %s is one of the company’s own: %s', (dbname, isCustom) => {
  expect(window.isCustomField(dbname)).toBe(isCustom);
});

test('a page scrolls again once nothing stops it', () => {
  const stopped = [true, undefined, undefined].map((stop) => {
    window.changeBodyScroll(stop);
    return document.body.classList.contains('no-scroll');
  });
  expect(stopped).toEqual([true, false, false]);
});

test('links of column formats', () => {
  expect(app.CLinkHtml('T', 'http://a/b', '1', 0)).toEqual({
    text: 'T',
    url: 'http://a/b',
    isListPower: true,
    isDetailsPower: false,
  });
  expect(app.CLinkHtml('', '')).toEqual({ isListPower: false, isDetailsPower: false });
});

test.each<[keyof Window['Reg'], string[], string[]]>([
  [
    'phone',
    [
      '010-12345678',
      '02112345678-12',
      '0571-1234567',
      '12345678',
      '1234567',
      '00852-12345678',
      '4001234567',
      '95588',
    ],
    ['0|0-12345678', '123456', '95588-1', '4002345678', 'x95588'],
  ],
  [
    'mobile',
    ['15812345678', '13912345678', '19912345678'],
    ['15412345678', '15a12345678', '12812345678', '158123456789'],
  ],
  ['zip', ['100000'], ['10000', '1000000']],
  [
    'url',
    ['http://www.a.example/b?c=1', 'https://a.example'],
    ['ftp://a.example', 'HTTP://a.example', 'http://a', 'http://a.b/"'],
  ],
  ['qq', ['', '10000', '1234567890'], ['01234', '1234', '12345678901']],
  ['email', ['li.si_1+a-b@mail.example.cn', '张三@a.cn'], ['li@mail', '@a.cn', 'li si@a.cn', 'li@a.cn.']],
])('the rule for %s', (rule, accepted, refused) => {
  const pattern = new RegExp(window.Reg[rule]);
  expect(accepted.filter((text) => !pattern.test(text))).toEqual([]);
  expect(refused.filter((text) => pattern.test(text))).toEqual([]);
});

const readable = (text: string) => new Promise((resolve) => void window.GB2312ToUtf8(text, resolve));

test('scanned texts are re-encoded only where needed, and never lost', async () => {
  info.hosturl = 'http://erp.example/sysa';
  const server = vi.spyOn(axios, 'post').mockResolvedValue({ status: 200, data: '产品 1' });
  expect(await readable('\uFEFF产品A1,"b":c=d.e/f\\g&h|?')).toBe('产品A1,"b":c=d.e/f\\g&h|?');
  expect(server).not.toHaveBeenCalled();
  expect(await readable('²úÆ· 1+产-*@_')).toBe('产品 1');
  expect(server.mock.lastCall?.slice(0, 2)).toEqual([
    'http://erp.example/sysa/mobilephone/encode.asp',
    'data=%B2%FA%C6%B7%201%2B%u4EA7-*@_&entype=gb2312',
  ]);
  server.mockRejectedValue(new Error('Network Error'));
  expect(await readable('A-1')).toBe('A-1');
});
