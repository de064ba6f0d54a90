import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils';
import { nextTick, reactive } from 'vue';
import { afterEach, beforeAll, expect, test } from 'vitest';
import type { Field } from '@/shell/page-document';
import { fieldComponents } from './components';
import { type FakeForm, openFakeForm } from './fake-form';
import { RichTextControl, type RichTextRecord } from './rich-text-control';

enableAutoUnmount(afterEach);
// The library takes its time on a busy machine.
beforeAll(() => import('./BillEditor.vue'), 60_000);

let form: FakeForm;

async function open(given: RichTextRecord) {
  form = openFakeForm();
  const datas: RichTextRecord = reactive({ dbname: 'intro', title: '说明', ...given });
  const view = mount(fieldComponents['bill-field-editor'], { props: { datas }, attachTo: document.body });
  const editor = async () => {
    await flushPromises();
    return view.get('.ql-editor');
  };
  return { datas, view, editor };
}

test.each<[Field, boolean]>([
  [{}, false],
  [{ display: 'readonly' }, false],
  [{ display: 'readonly', edit: true }, true],
  [{ display: 'editable' }, true],
  [{ display: 'locked' }, true],
  [{ display: 'editable', visiblepredisplay: 'readonly' }, false],
  [{ visiblepredisplay: 'editable' }, true],
])('%j: edited %s', (datas, isEdited) => {
  expect(openFakeForm().show(RichTextControl, datas).isEdited).toBe(isEdited);
});

test('starts with the server’s default, and posts nothing when it was emptied', () => {
  form = openFakeForm();
  const control = form.show(RichTextControl, {
    title: '说明',
    notnull: 1,
    defvalue: '<p>新</p>',
    value: '旧',
    text: '旧',
  });
  expect([control.datas.value, control.submitValidate(true)]).toEqual(['<p>新</p>', true]);
  // An answer of the server changes the value alone.
  control.datas.text = '';
  expect(control.submitValidate(true)).toBe(true);
  control.setVal('');
  expect([control.datas.text, control.submitValidate(true), form.toasts()]).toEqual([
    '',
    false,
    ['说明不可为空'],
  ]);
});

test('what was written is there when the editor comes back', async () => {
  const { datas, view, editor } = await open({ display: 'editable', value: '<p>一</p>' });
  await editor();
  const { id } = datas.qid!;
  window.insertHTML({ type: 'text', html: '二' }, id, true);
  expect(datas.value).toBe('<p>二一</p>');
  datas.display = 'readonly';
  await nextTick();
  expect([view.get('.rich-text').text(), window.editorMap[id]]).toEqual(['二一', undefined]);
  datas.display = 'editable';
  expect((await editor()).text()).toBe('二一');
  expect(datas.qid!.id).toBeGreaterThan(id);
});

test('the host shows its toolbar while the editor has the focus', async () => {
  const { datas, view, editor } = await open({ display: 'editable' });
  const area = await editor();
  const { id } = datas.qid!;
  form.asked();
  await area.trigger('focusin');
  await area.trigger('focusout');
  await view.get('[aria-label=相册]').trigger('click');
  expect(form.asked()).toEqual([
    ['showEditorBar', id],
    ['hideEditorBar', id],
    ['dealEditorEvent', id, 'album'],
  ]);
});
