/*
 * Plays the host and the equipment server around a picture field. `open` records what the field
 * asks of the host, `form.answer` hands back a stored picture, and the mocked `post` shows which
 * deletions were sent. The tests then compare the posted value and the picture addresses.
 */
import { expect, it, vi } from 'vitest';
import { formIsSaved } from '@/document/saved';
import { store } from '@/shell/native';
import type { DocumentHeader, Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { openFakeForm } from './fake-form';
import { ImageControl } from './image-control';

// Only `post` is replaced; the module's other exports stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

function open(field: Field, header: DocumentHeader = {}) {
  const form = openFakeForm(header);
  store('hosturl', 'http://erp.example/qv/sysa');
  store('mesb', 'http://mes.example');
  store('session', 's1');
  const asked: unknown[][] = [];
  // Kept before the spy takes its place and called from it, so that the fake host still receives
  // the request and can answer it.
  const { exec } = window.host!.bridge;
  vi.spyOn(window.host!.bridge, 'exec').mockImplementation((service, action, args) => {
    asked.push([action, args![1]]);
    return exec.call(window.host!.bridge, service, action, args);
  });
  return { form, asked, control: form.show(ImageControl, field) };
}

const files = [{ filepath: '~/up/a/1.png', dbhwnd: 7 }];

it('a field posts the ids of its pictures, or their markup', () => {
  const ids = open({ dbname: 'QualityAcceptancePics', files });
  ids.control.uploadImg();
  expect(ids.asked).toEqual([['selectPhoto', '{"isWatermarkCamera":false,"userName":"","type":1}']]);
  ids.form.answer({ type: 'imgId', html: '{"serverid":"8","serverpath":"~/up/8.png"}' });
  expect(ids.control.datas.value).toBe('7,8');
  // Dropping "sysa" leaves "qv/" and the path starts with a slash, hence the two slashes.
  expect(ids.control.list[1]!.src).toBe('http://erp.example/qv//up/8.png?MobTaken=s1');

  const markup = open({ title: '现场照片', htmlattrs: '王一', files });
  expect([markup.control.datas.value, markup.control.list[0]!.src]).toEqual([
    "<IMG border=0 src='/up/a/1.png'>",
    'http://erp.example/qv//up/a/1.png?MobTaken=s1',
  ]);
  // The title makes this a field for photos on site, so the rule asks for a watermark with the
  // name from `htmlattrs`; type 0 stands for markup instead of ids.
  markup.control.uploadImg('selectCamera');
  expect(markup.asked).toEqual([['selectCamera', '{"isWatermarkCamera":true,"userName":"王一","type":0}']]);
  // Markup without a picture adds no entry.
  markup.form.answer({ html: '<p>nothing</p>' });
  expect(markup.control.list).toHaveLength(1);
});

/** What the equipment server was asked to delete. */
const deleted = () => vi.mocked(post).mock.calls.map(([url]) => url.split('qv/')[1]);

it('a picture that came with the form stays on the equipment server until the form is saved', async () => {
  vi.mocked(post).mockResolvedValue({ code: 200, message: '已删除' });
  const { control, asked, form } = open({ files }, { ismes: true });
  control.uploadImg();
  expect(asked).toEqual([['selectPhoto', 'ismes']]);
  form.answer({ html: "<img src='2.png'>", fileId: 'f2', field: 'b-2.png' });
  expect(control.list.map(({ src }) => src)).toEqual([
    'http://mes.example/up/a/1.png?MobTaken=s1',
    'http://mes.example/files/2.png?MobTaken=s1',
  ]);
  // The later position goes first, so that position 0 still means the stored picture. The new one
  // is deleted on the server at once, by its `field`; the stored one only leaves the list.
  control.delFile(control.list[1]!, 1);
  control.delFile(control.list[0]!, 0);
  expect([control.datas.value, deleted()]).toEqual(['', ['extrasys/mesb/file/delete?id=b-2.png']]);
  // Saving releases the held deletion. That picture has no `field`, so its id comes from the last
  // two parts of its address: "a/1.png" becomes "a-1.png".
  await formIsSaved();
  expect(deleted()[1]).toBe('extrasys/mesb/file/delete?id=a-1.png');
});

it('a page that takes the value away empties the field', async () => {
  const { control } = open({ files });
  control.datas.value = undefined;
  // One microtask lets the watcher on the value run, which clears the list.
  await Promise.resolve();
  expect(control.list).toEqual([]);
});
