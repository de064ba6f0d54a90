import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

/** Waits until a picture is there to be seen. */
const loaded = (image: Locator) => image.evaluate((image: HTMLImageElement) => image.decode());

const form = { open: 'sysn/view/samples/Fields.ashx' };

flow('formatted text with a picture is written, saved and there again', async ({ phone }) => {
  await phone.start(form);
  const text = phone.page.locator('.ql-editor').first();
  await text.tap();
  await phone.window.keyboard.type('发货前');
  // The server may lock the field for a while; the text is there before and after.
  for (const display of ['readonly', 'editable']) {
    await phone.page.locator('body').evaluate((_body, display) => {
      const fields = window.newApp!.bill!.groups!.flatMap(({ fields }) => fields);
      fields.find(({ dbname }) => dbname === 'editorbox')!.display = display;
    }, display);
    await phone.page.locator('.rich-text').first().getByText('发货前').waitFor();
  }
  await text.tap();
  await phone.window.keyboard.press('Control+End');
  const bar = phone.display.getByRole('toolbar', { name: '文字格式' });
  await bar.getByText('B').tap();
  await bar.locator('.on', { hasText: 'B' }).waitFor();
  await phone.window.keyboard.type('拍照');

  // Whoever inserts a picture leaves the text first.
  await phone.tap('图文');
  await bar.waitFor({ state: 'hidden' });
  const chooser = phone.window.waitForEvent('filechooser');
  await phone.tap(phone.page.getByLabel('相册').first());
  const buffer = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"/>');
  await (await chooser).setFiles({ name: "现场 '1'.svg", mimeType: 'image/svg+xml', buffer });
  await loaded(text.locator('img'));

  await phone.tap('保存');
  await phone.isTold('保存成功');
  const saved = /^<p>发货前<strong>拍照<\/strong><img src="\/erp\/[^"]+"><\/p>$/;
  expect(phone.posted.at(-1)!.values.editorbox).toMatch(saved);

  await phone.start({ open: 'sysn/view/samples/FieldsRead.ashx' });
  const read = phone.page.locator('.rich-text').first();
  await read.getByText('拍照').waitFor();
  await loaded(read.locator('img'));
});
