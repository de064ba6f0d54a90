import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from './fake-host';

let fake: FakeHost;
beforeEach(() => {
  fake = loadOnFakeHost({ 'Device.getVendor': 'alps', 'Device.getUUID': 'd-1', 'Device.getVersion': '10' });
});

test('device data is read once, sizes at every read, the status bar never', () => {
  const { device, os, screen, display, navigator, runtime } = fake.host;
  expect([device.vendor, device.uuid, os.version]).toEqual(['alps', 'd-1', '10']);
  expect(runtime).toMatchObject({ appid: 'Android', version: '10.10.0' });
  expect(navigator.getStatusbarHeight()).toBe(41);
  expect(fake.calls).toEqual([]);
  fake.answers['Device.s.resolutionWidth'] = 360;
  expect(screen.resolutionWidth).toBe(360);
  fake.answers['Device.s.resolutionWidth'] = 640;
  expect(screen.resolutionWidth).toBe(640);
  fake.answers['Device.d.resolutionHeight'] = 800;
  expect(display.resolutionHeight).toBe(800);
});

test('the store takes only texts', () => {
  const { storage } = fake.host;
  fake.answers['Storage.getItem'] = 'kept';
  expect(storage.getItem(5 as never)).toBe(false);
  expect(storage.setItem('key', { a: 1 } as never)).toBe(false);
  expect(storage.removeItem(undefined as never)).toBe(false);
  expect(fake.calls).toEqual([]);
  expect(storage.getItem('key')).toBe('kept');
  storage.setItem('key', '');
  expect(fake.sent()).toEqual(['key', '']);
});

test.each([
  [true, { files: ['a', 'b'] }],
  [false, 'a'],
])('a pick from the album, several %s', (multiple, picked) => {
  const [success, onmaxed] = [vi.fn(), vi.fn()];
  fake.host.gallery.pick(success, undefined, { multiple, onmaxed });
  const [answerId, options, noticeId, extra] = fake.sent();
  expect([options, extra]).toEqual([{ multiple }, { cbid: answerId }]);
  fake.answer(noticeId, {});
  expect(onmaxed).toHaveBeenCalled();
  fake.answer(answerId, { message: { multiple, files: ['a', 'b'] } });
  expect(success).toHaveBeenCalledWith(picked);
});

test('the album saves and compresses what has a path', () => {
  const success = vi.fn();
  expect(fake.host.gallery.save(undefined as never, success)).toBe(false);
  expect(fake.calls).toEqual([]);
  expect(fake.host.gallery.compress('a.jpg', success)).toBe(true);
  expect(fake.sent()).toEqual(['a.jpg', expect.any(String), { cbid: fake.sent()[1] }]);
  fake.answer(fake.sent()[1], { message: 'b.jpg' });
  expect(success).toHaveBeenCalledWith('b.jpg');
});

test('the barcode view hands on every code', () => {
  document.body.innerHTML = '<div id="Scanfbody"></div>';
  const view = fake.host.barcode.create('Scanfbody', [10, 0], null, true, '{"title":"相机"}');
  view.onmarked = vi.fn();
  const [answerId, ...args] = fake.sent();
  expect(args).toEqual([[0, 0, 0, 0], [10, 0], null, true, '{"title":"相机"}', { cbid: answerId }]);
  for (const code of ['1', '2']) fake.answer(answerId, { message: { format: 0, code }, keepCallback: true });
  expect(view.onmarked).toHaveBeenNthCalledWith(2, 0, '2', undefined);
  view.close();
  expect(fake.calls.pop()).toEqual(['barcode', 'close', '[]']);
});

test('copies', () => {
  const { clone, copyObjProp2Obj, typeName } = fake.host.tools;
  const date = new Date();
  const source = { list: [{ a: 1 }], date, run() {} };
  const copy = clone(source);
  expect(copy).toEqual(source);
  expect(copy.list[0]).not.toBe(source.list[0]);
  expect([copy.date, copy.run]).toEqual([date, source.run]);
  expect(typeName(copy.date)).toBe('Date');
  const target = { kept: 1 };
  copyObjProp2Obj(target, { a: 1, b: 2 }, ['b']);
  expect(target).toEqual({ kept: 1, a: 1 });
});
