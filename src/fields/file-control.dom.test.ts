import { flushPromises } from '@vue/test-utils';
import { nextTick } from 'vue';
import { beforeEach, expect, it, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import { store } from '@/shell/native';
import type { Field } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';
import { openFakeForm } from './fake-form';
import type { FieldPlace } from './field-control';
import { FileControl } from './file-control';
import { fileNameCoding } from './file-upload';

/** What the server answers to the next uploads: a text, and a status where it isn't 200. */
let answers: (string | [text: string, status: number])[] = [];
const sent: { url: string; headers: string[]; part: string }[] = [];

class FakeRequest extends EventTarget {
  upload = new EventTarget();
  responseText = '';
  status = 200;
  private readonly headers: string[] = [];
  private url = '';
  open(_method: string, url: string) {
    this.url = url;
  }
  setRequestHeader(...header: string[]) {
    this.headers.push(...header);
  }
  abort() {}
  send(body: FormData) {
    sent.push({ url: this.url, headers: this.headers, part: (body.get('file') as File).name });
    const answer = answers.shift() ?? '';
    [this.responseText, this.status] = typeof answer === 'string' ? [answer, answer ? 200 : 0] : answer;
    this.dispatchEvent(new Event('loadend'));
  }
}

beforeEach(() => {
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  sent.length = 0;
});

function open(field: Field, page?: PageRoot, place?: FieldPlace) {
  const form = openFakeForm({ version: 'net', session: 's1' }, page);
  store('hosturl', 'http://erp.example/qv/sysa');
  store('session', 's1');
  window.__session = 's1';
  return { form, control: form.show(FileControl, field, place) };
}

async function upload(control: FileControl, name: string, answer: (typeof answers)[0], type = '') {
  answers = [answer];
  await control.uploadFile(new File(['abc'], name, { type }));
}

const stored = (id: number) =>
  JSON.stringify({ serverid: id, serverpath: `~/up/${id}.txt`, filename: `${id}.txt`, filesize: '1KB' });

it('a file’s name is coded twice, as the server reads it', () => {
  openFakeForm();
  expect(['a b.txt', 'Ã¼.txt', 'ü.txt', 'щ', '报告.pdf'].map(fileNameCoding)).toEqual([
    'a%2Bb.txt',
    '%25C3%25BC.txt',
    '%25C3%25BC.txt',
    '%25D1%2589',
    '%25E6%258A%25A5%25E5%2591%258A.pdf',
  ]);
  info.IsIOS = () => true;
  expect(['a b.txt', 'a\ud83d'].map(fileNameCoding)).toEqual(['a%2520b.txt', 'a%25EF%25BF%25BD']);
});

it('each kind of field has its own service, and its own parameters', async () => {
  const path = open({ dbname: 'papers' }).control;
  await upload(path, 'a.txt', '{"filename":"a.txt","filepath":"~/sysa/1.txt","size":3}');
  expect([path.datas.value, path.list[0]!.type]).toEqual(['~/sysa/1.txt', 'txt']);
  await upload(open({ dbname: 'FileId' }).control, 'a.png', stored(1), 'image/png');
  await upload(open({ dbname: 'FileId', url: 'up.ashx?x=1' }).control, 'a.txt', stored(1));
  expect(sent).toEqual([
    {
      url:
        'http://erp.example/qv/sysa/mobilephone/upload.asp?__urlencode=1&isDocument=1&ispic=1&isutf8=1&fileSize=3' +
        '&filename=a.txt&host=http://erp.example/qv/sysa&billfilefield=1&userid=s1&dbname=&resulttype=json',
      headers: ['Content-Type', 'multipart/form-data'],
      part: 'a.txt',
    },
    {
      url:
        'http://erp.example/qv/SYSN/view/comm/uploader.ashx?__msgid=uploader&dir=temp&isutf8=1&__urlencode=1' +
        '&isfile=1&size=3&fileSize=3&filename=a.png&userid=s1&resulttype=json',
      headers: [],
      part: 'a.png',
    },
    { url: 'http://erp.example/qv/up.ashx?x=1&resulttype=json', headers: [], part: 'a.txt' },
  ]);
});

it('a file keeps the signs in its name', async () => {
  await upload(open({ dbname: 'papers' }).control, '报告100%+1&2.txt', '');
  info.IsIOS = () => true;
  await upload(open({ dbname: 'papers' }).control, 'a+b.txt', '');
  const names = sent.map(({ url }) => decodeURIComponent(new URL(url).searchParams.get('filename')!));
  expect(names).toEqual(['报告100%+1&2.txt', 'a+b.txt']);
});

it('what is posted keeps in step with what is shown', async () => {
  const files = [{ dbhwnd: 1, filename: 'a.txt' }, { filename: 'b.txt' }, { serverid: 3, filename: 'c.txt' }];
  const { control } = open({ dbname: 'FileId', files });
  const names = () => control.list.map(({ filename }) => filename).join();
  await upload(control, 'd.txt', stored(4));
  expect([control.datas.value, names()]).toEqual(['1,3,4', 'a.txt,b.txt,c.txt,4.txt']);
  control.delFile(control.list[1]!, 1);
  control.delFile(control.list[0]!, 0);
  await nextTick();
  expect([control.datas.value, names()]).toEqual(['3,4', 'c.txt,4.txt']);

  // An answer of the server puts a copy in the record's place.
  const copy = openFakeForm().show(FileControl, { ...control.datas, title: '附件' });
  expect([copy.datas.value, copy.list.length]).toEqual(['3,4', 2]);
  copy.datas.files = [{ dbhwnd: 9, filename: 'z.txt' }];
  await nextTick();
  expect(copy.datas.value).toBe('9');
  app.sendMessage('FileIdclear');
  app.MessagePoll.TryRecSystemMessage();
  expect([copy.datas.value, copy.list]).toEqual(['', []]);
});

it('a file that arrives after an answer of the server belongs to the field that stands there then', async () => {
  const { control } = open({ dbname: 'FileId', files: [{ dbhwnd: 1 }] });
  answers = [stored(2)];
  const done = control.uploadFile(new File(['abc'], 'b.txt'));
  const { control: renewed } = open({ ...control.datas, title: '附件' });
  expect([renewed.uploads.length, renewed.submitValidate(false)]).toEqual([1, false]);
  await done;
  expect([renewed.datas.value, renewed.submitValidate(false)]).toEqual(['1,2', true]);
});

it('a file whose card is folded up arrives all the same, and no form is saved before', async () => {
  const card = fakeCard({ FileId: '' });
  const lvwData: Field = { listview: { headers: [{ dbname: 'FileId' }], rows: [['']] } };
  const page = { lvwData, detailList: [card] };
  const { control } = open(card.details[0]!, page, { position: 0 });
  await upload(control, 'a.txt', '');
  const form = openFakeForm({}, page);
  const refusal = ['有附件未上传成功，请重试或移除'];
  expect([isRefused(), form.toasts(), newApp!.shownCard]).toEqual([true, refusal, { position: 0 }]);
  answers = [stored(1)];
  await control.send(control.uploads[0]!);
  expect([isRefused(), card.details[0]!.value]).toEqual([false, '1']);
});

it('a field for one file takes the new one in the place of the old', async () => {
  const { control } = open({ dbname: 'FileID', files: [{ dbhwnd: 1, filename: 'a.txt' }] });
  await upload(control, 'b.txt', stored(2));
  await nextTick();
  expect(control.datas).toMatchObject({ value: '2', files: [{ dbhwnd: '2', filepath: '~/up/2.txt' }] });
  expect(control.list).toHaveLength(1);
});

it.each<[string, (typeof answers)[0], string, boolean]>([
  ['a refusal in words', '{error:true, message:"不支持上传该格式文件！"}', '不支持上传该格式文件！', false],
  ['an error page', ['<h1>错误</h1><p>a &amp; b</p><script>x()</script>', 500], '错误 a & b', true],
  ['no answer', '', '', true],
  ['an answer without a file', '{"header":{"status":1,"message":"忙"}}', '忙', true],
])('after %s the form keeps what it has', async (_, answer, hint, mayTryAgain) => {
  const { control, form } = open({ dbname: 'FileId', files: [{ dbhwnd: 1 }], title: '附件' });
  await upload(control, 'b.txt', answer);
  expect([control.msg, control.datas.value, control.uploads.length]).toEqual([
    hint,
    '1',
    mayTryAgain ? 1 : 0,
  ]);
  expect([control.submitValidate(true), form.toasts().length]).toEqual(mayTryAgain ? [false, 1] : [true, 0]);
  if (!mayTryAgain) return;
  answers = [stored(2)];
  await control.send(control.uploads[0]!);
  expect([control.datas.value, control.submitValidate(true)]).toEqual(['1,2', true]);
});

const sized = (size: number) => Object.defineProperty(new File([''], 'a'), 'size', { value: size });

it('a file above the limit isn’t sent, and one given up doesn’t come back', async () => {
  const { control } = open({ dbname: 'FileId' });
  window.alert = vi.fn();
  await control.uploadFile(sized(512000001));
  expect([sent.length, vi.mocked(window.alert).mock.calls]).toEqual([
    0,
    [['文件超过500M上传限制，禁止上传！']],
  ]);
  answers = [stored(1)];
  const done = control.uploadFile(sized(512000000));
  control.giveUp(control.uploads[0]!);
  await done;
  await flushPromises();
  expect([control.datas.value, control.uploads]).toEqual([undefined, []]);
});

it('a file is looked at where the server keeps it', () => {
  const { control, form } = open({ dbname: 'FileId' });
  const asked: unknown[] = [];
  vi.spyOn(window.host!.bridge, 'exec').mockImplementation((_, __, args) => void asked.push(args![1]));
  for (const filepath of ['/sysa/up/1.txt', '/up/1.txt', '/sysa/up/1.txt?MobTaken=x'])
    control.preViewFile({ filepath });
  expect([asked, form.toasts()]).toEqual([
    [
      'http://erp.example/qv/sysa/up/1.txt?MobTaken=s1',
      'http://erp.example/qv/sysa//up/1.txt?MobTaken=s1',
      'http://erp.example/qv/sysa/up/1.txt?MobTaken=x',
    ],
    [],
  ]);
});
