import { mount } from '@vue/test-utils';
import { h, nextTick, reactive } from 'vue';
import { expect, it } from 'vitest';
import { setHint } from '@/document/hints';
import type { Field } from '@/shell/page-document';
import { openFakeForm } from './fake-form';
import { valueFields } from './value-fields';

/** A form with a text, a number of a detail card, and fields that aren't shown. */
function open(fields: Record<string, Field>) {
  const form = openFakeForm({ numberbit: 2 }, { bill: { groups: [{ fields: Object.values(fields) }] } });
  const records = newApp!.bill!.groups![0]!.fields;
  const names = Object.keys(fields);
  const view = mount(
    () =>
      names.map((name, place) =>
        h(valueFields[name]!, { datas: records[place]!, index: place || undefined }),
      ),
    { attachTo: document.body },
  );
  return { form, records, view };
}

it('an input gives a refused key back', async () => {
  const { view, records } = open({ 'num-box': { title: '数量', value: '5' } });
  const input = view.get('input');
  await input.trigger('focus');
  expect([input.element.value, input.element.placeholder]).toEqual(['', '5.00']);
  await input.setValue('1.25');
  await input.setValue('1.25x');
  expect(input.element.value).toBe('1.25');
  await input.setValue('1.255');
  expect([input.element.value, records[0]!.value]).toEqual(['1.25', '1.25']);
});

it('a save asks the fields that can be entered; the first that refuses speaks', async () => {
  const { view, form } = open({
    'input-text': { title: '名称', notnull: true },
    'money-box': { title: '金额', value: 'x', notnull: true },
    'null-space': { notnull: true },
    'hidden-box': { notnull: true },
  });
  const broughtIntoView: (string | null)[] = [];
  Element.prototype.scrollIntoView = function () {
    broughtIntoView.push(this.textContent);
  };
  expect([window.commitBillVeriffields(), form.toasts()]).toEqual([false, ['名称不可为空']]);
  expect(broughtIntoView).toEqual(['名称']);
  await nextTick();
  expect(view.findAll('[role=alert]').map((hint) => hint.text())).toEqual(['名称不可为空', '金额不可为空']);
});

it('a hint waits for the field to be drawn, and goes when the value changes', async () => {
  const datas: Field = reactive({ dbname: 'num1', value: '5' });
  openFakeForm({ numberbit: 2 });
  setHint(datas, '库存不足');
  const view = mount(valueFields['pnum-box']!, { props: { datas, index: 0 } });
  expect([datas.value, view.get('[role=alert]').text()]).toEqual(['5.00', '库存不足']);
  datas.value = '4.00';
  await nextTick();
  expect(view.find('[role=alert]').exists()).toBe(false);
});

it('a row’s field shows the hints that are sent to it, and none of them as live markup', async () => {
  const { view, records } = open({
    'input-text': {},
    'num-box': { dbname: 'num1', remark: '<b onclick="x()">a</b>' },
  });
  app.sendMessage(records[1]!.eventMsgName!, '库存不足');
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.get('[role=alert]').text()).toBe('库存不足');
  expect(view.get('.field-remark').html()).toContain('<b>a</b>');
});

it('a hint for a row reaches the field that stands there by now', async () => {
  openFakeForm();
  const rows: Field[] = reactive([1, 2].map((id) => ({ id: `${id}`, dbname: 'num1' })));
  const view = mount(() =>
    rows.map((datas, index) => h(valueFields['num-box']!, { key: datas.id, datas, index })),
  );
  rows.shift();
  await nextTick();
  app.sendMessage('num1__0', '库存不足');
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.get('[role=alert]').text()).toBe('库存不足');
});
