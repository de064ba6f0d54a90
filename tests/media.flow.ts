import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const samples = 'sysn/view/samples/Fields.ashx';

const file = (name: string, content = 'x') => ({
  name,
  mimeType: 'text/plain',
  buffer: Buffer.from(content),
});

async function save(phone: Phone): Promise<Record<string, unknown>> {
  await phone.tap('保存');
  await phone.isTold('保存成功');
  return phone.saved;
}

/** Chooses a picture of the album, as large as a photo or without a size; the host uploads it. */
async function addPicture(phone: Phone, label: string, size = ''): Promise<void> {
  await phone.tap(phone.field(label).getByText('上传图片'));
  const chooser = phone.window.waitForEvent('filechooser');
  await phone.tap('从相册选择');
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 9 9"><path d="M0 0h9v9z"/></svg>`;
  await (await chooser).setFiles({ name: '现场.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(svg) });
}

/** Waits until a picture shows what it has at its top right. */
const isDrawn = (picture: Locator) =>
  until(() =>
    picture.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
      const { width, height } = canvas;
      return canvas.getContext('2d')!.getImageData(width * 0.8, height * 0.2, 1, 1).data[3]! > 0;
    }),
  );

flow('files and pictures are uploaded, looked at, removed and saved', async ({ phone }) => {
  await phone.start({ open: samples });
  const files = phone.field('附件');
  await files.waitFor();
  const goOn = await phone.hold('upload.asp');
  await files.locator('input').setInputFiles(file('报告 a&b #1.txt', '合格'));
  await files.locator('progress').waitFor();
  goOn(0);
  await files.getByText('0.006KB').waitFor();
  await phone.tap(files.getByText('报告 a&b #1.txt'));
  await phone.display.getByRole('dialog').getByText('合格').waitFor();
  await phone.goBack();
  await phone.tap(phone.field('附件：2').getByLabel('删除 采购合同.txt'));

  await addPicture(phone, '图片', 'width="4000" height="3000"');
  await addPicture(phone, '图片：2');
  const pictures = phone.field('图片：2');
  await isDrawn(phone.field('图片').getByLabel('查看图片1'));
  await isDrawn(pictures.getByLabel('查看图片3'));
  await phone.tap(pictures.getByLabel('查看图片3'));
  const shown = phone.display.getByRole('dialog', { name: '图片' }).locator('img');
  expect(await shown.evaluate((image: HTMLImageElement) => image.decode().then(() => image.src))).toContain(
    'MobTaken=',
  );
  await phone.goBack();
  await phone.tap(pictures.getByLabel('删除图片1'));

  expect(await save(phone)).toMatchObject({
    papers: '/sysa/upload/5.txt',
    FileId: '2',
    pictures: "<IMG border=0 src='/erp/sysa/upload/6.svg'>",
    QualityAcceptancePics: '4,7',
  });
  await phone.start({ open: samples });
  await phone.field('附件').getByText('报告 a&b #1.txt').waitFor();
  await phone.field('图片').getByLabel('查看图片1').waitFor();
});

flow(
  'a file that has not arrived can be sent again, and the form is not saved without it',
  async ({ phone }) => {
    await phone.start({ open: samples });
    const files = phone.field('附件');
    await files.locator('input').setInputFiles(file('空.txt', ''));
    await files.getByText('文件内容为空，请重新选择').waitFor();

    await phone.trouble({ fail: 'logout', times: 1 });
    await files.locator('input').setInputFiles(file('报告.txt'));
    await phone.display.getByRole('button', { name: '重新登录' }).click();
    await phone.tap('保存');
    await phone.isTold('有附件未上传成功，请重试或移除');
    await phone.tap('上传失败，点击重试');
    await files.getByText('0.001KB').waitFor();
    expect((await save(phone)).papers).toBe('/sysa/upload/5.txt');
  },
);

/** Has a server page ask for a file, too. */
async function askForFile(phone: Phone, page: string): Promise<void> {
  await phone.window.route(`**/${page}*`, async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    const fields = json.body.bill?.groups[0].fields;
    fields?.push({ dbname: 'FileID', id: 'FileID', uitype: 'uploadbox', title: '报告', visible: true });
    await route.fulfill({ response, json });
  });
}

/** Saves with a file that is on its way, then with one that has failed, and then once it has arrived. */
async function saveWithFile(phone: Phone, button: string): Promise<void> {
  await phone.sees(button);
  const report = phone.field('报告');
  await phone.trouble({ fail: 'status', times: 1, page: 'uploader' });
  const goOn = await phone.hold('uploader');
  await report.locator('input').setInputFiles(file('报告.txt'));
  await phone.tap(button);
  await phone.isTold('附件正在上传，请稍候');
  goOn(0);
  await report.getByText('上传失败，点击重试').waitFor();
  await phone.tap(button);
  await phone.isTold('有附件未上传成功，请重试或移除');
  await phone.tap('上传失败，点击重试');
  await report.getByText('0.001KB').waitFor();
  await phone.tap(button);
}

flow('an inspection is not saved without its files, either', async ({ phone }) => {
  const inspection = 'caigouQCMobileSingle';
  await askForFile(phone, `${inspection}DetailedAdd.ashx`);
  await askForFile(phone, `${inspection}ResultSave.ashx`);
  await phone.start({ open: `SYSN/view/store/caigouQC/${inspection}SummaryAdd.ashx` });
  await phone.tap(phone.field('质检产品').getByText('请选择'));
  await phone.tap(phone.card('交流伺服电机'));
  await phone.sees('6.00');
  await phone.tap('开始质检');
  await saveWithFile(phone, '下一步(6.00)');
  await phone.sees('合格率');
  expect(phone.saved.FileID).toBe('5');
  await saveWithFile(phone, '保存');
  await phone.isTold('质检成功');
  expect(phone.saved.FileID).toBe('6');
});

flow('a plan is not saved without its files, either', async ({ phone }) => {
  await askForFile(phone, 'plan/add.asp');
  await phone.start({ open: 'sysa/mobilephone/officemanage/plan/add.asp' });
  await phone.page.locator('.ql-editor').fill('拜访两家新供应商');
  await saveWithFile(phone, '提交');
  await phone.sees('采购单');
  expect(phone.posted.findLast(({ values }) => 'cateid' in values)?.values.FileID).toBe('5');
});

/** Draws a line with the mouse, between two places that are given as parts of the element's size on the screen. */
async function draw(
  phone: Phone,
  canvas: Locator,
  from: [number, number],
  to: [number, number],
): Promise<void> {
  const { x, y, width, height } = (await canvas.boundingBox())!;
  const { mouse } = phone.window;
  await mouse.move(x + from[0] * width, y + from[1] * height);
  await mouse.down();
  await mouse.move(x + to[0] * width, y + to[1] * height);
  await mouse.up();
}

/** How much of each quarter of a canvas is inked: top left, top right, bottom left, bottom right. */
const ink = (canvas: Locator) =>
  canvas.evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas;
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
    const quarters = [false, false, false, false];
    for (let place = 0; place < width * height; place++) {
      const [x, y] = [place % width, Math.floor(place / width)];
      if (data[place * 4]! < 200) quarters[(x < width / 2 ? 0 : 1) + (y < height / 2 ? 0 : 2)] = true;
    }
    return quarters;
  });

flow('a signature is drawn under the finger, undone stroke by stroke, and shown again', async ({ phone }) => {
  await phone.start({ open: samples });
  const small = phone.field('签名').locator('canvas');
  await small.scrollIntoViewIfNeeded();
  await draw(phone, small, [0.6, 0.6], [0.9, 0.9]);
  expect(await ink(small)).toEqual([false, false, false, true]);

  const enlarge = phone.field('签名').getByText('全屏');
  const layer = phone.page.getByRole('dialog', { name: '电子签名采集' });
  const full = layer.locator('canvas');
  // The back key leaves the layer, not the form.
  await phone.tap(enlarge);
  await draw(phone, full, [0.9, 0.1], [0.7, 0.4]);
  await phone.goBack();
  await layer.waitFor({ state: 'hidden' });
  expect(await ink(small)).toEqual([false, false, false, true]);
  await phone.tap(enlarge);
  // The layer is turned: its top left lies at the top right of the screen.
  await draw(phone, full, [0.9, 0.1], [0.7, 0.4]);
  expect(await ink(full)).toEqual([true, false, false, true]);
  await phone.tap(layer.getByText('撤销'));
  expect(await ink(full)).toEqual([false, false, false, true]);
  await draw(phone, full, [0.9, 0.6], [0.7, 0.9]);
  await phone.tap(layer.getByText('保存'));
  expect(await ink(small)).toEqual([false, true, false, true]);

  expect((await save(phone)).signature).toMatch(/^data:image\/png;base64,/);
  await phone.start({ open: samples });
  await phone.field('签名').getByRole('img').waitFor();
});
