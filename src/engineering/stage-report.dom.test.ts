/*
 * Runs the script of stage-report.ts in a fake editor, with the server's replies queued on a
 * mocked `post`. The form has a group with a number and, behind it, one with the progress, which
 * is the place where takeProgress looks in a reply. The tests raise a change, let the reply arrive
 * and then read the field or the request. A reply has to be queued before the event that asks for
 * it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { stageReport } from './stage-report';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
// `void` matters here: mockReset returns the mock, and Vitest would call a function returned from
// beforeEach as a cleanup.
beforeEach(() => void posted.mockReset());

const progress: Field = { dbname: 'progress', uitype: 'textbox', value: 10, text: 10, display: 'editable' };
const group = (...fields: Field[]) => ({ dbname: 'g', title: 'G', visible: true, fields });

const open = () =>
  openEditor(
    { groups: [group({ dbname: 'worked', uitype: 'numberbox', value: 3 }), group(progress)] },
    { script: () => editorScript(stageReport) },
  );

const answer = (...groups: ReturnType<typeof group>[]) => ({
  header: { status: 0 },
  body: { callback: { newbill: { groups } } },
});

test('the progress comes with what the server answers to a change', async () => {
  const page = open();
  const shown = () => page.bill.groups![1]!.fields[0]!;
  const change = async (...groups: ReturnType<typeof group>[]) => {
    posted.mockResolvedValueOnce(answer(...groups));
    Bill.doFieldCallBack('OnChange');
    await vi.waitFor(() => expect(posted).toHaveBeenCalledOnce());
    // The reply is applied in promise callbacks after `post` was called; one turn of the timer
    // lets them finish before the field is read.
    await new Promise((done) => setTimeout(done));
    posted.mockClear();
  };
  // The progress is in the first group here, so `renewed[1]` is undefined and the 99 is ignored.
  await change(group({ ...progress, value: 99 }));
  expect(shown()).toMatchObject({ value: '10', display: 'editable' });
  await change(group(), group({ ...progress, value: '45', display: 'readonly' }));
  expect(shown()).toMatchObject({ value: 45, text: 45, display: 'readonly' });
  // Number('') is 0 and not NaN, so an empty progress sets 0 instead of keeping the 45.
  await change(group(), group({ ...progress, value: '' }));
  expect(shown()).toMatchObject({ value: 0, display: 'editable' });
});

test('progress that was typed before the answer came stands, and the server learns it', async () => {
  const page = open();
  let deliver: (answer: unknown) => void;
  // This reply stays pending until `deliver` is called, which leaves time to enter 77. The next
  // one is queued behind it, for the second request.
  posted.mockReturnValueOnce(new Promise((done) => (deliver = done)));
  posted.mockResolvedValueOnce(answer(group(), group({ ...progress, value: 77 })));
  Bill.doFieldCallBack('OnChange');
  Object.assign(page.bill.groups![1]!.fields[0]!, { value: 77, text: 77 });
  deliver!(answer(group(), group({ ...progress, value: 45 })));
  await vi.waitFor(() => expect(posted).toHaveBeenCalledTimes(2));
  expect(valueOf('progress')).toBe('77');
  await new Promise((done) => setTimeout(done));
  expect(page.bill.groups![1]!.fields[0]).toMatchObject({ value: 77 });
});

test('a date that changes raises its first event alone, if it has one', async () => {
  const page = open();
  const date = { dbname: 'date', uitype: 'datetimebox', value: '2024-05-06 08:00' };
  // Without a callback on the field, dateTimeChange has nothing to hand to listCallback.
  page.sumvUpdate(date);
  expect(posted).not.toHaveBeenCalled();
  posted.mockResolvedValue(answer());
  page.sumvUpdate({ ...date, callback: [{ procname: 'First' }, { procname: 'Second' }] });
  await vi.waitFor(() => expect(posted).toHaveBeenCalledOnce());
  expect(lastRequest()).toMatchObject({
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'First',
    values: { __billbackevent: 'First' },
  });
});
