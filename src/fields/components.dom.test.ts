/*
 * Mounts field components over the records of a fake form and drives them the way a page does: by
 * typing, by messages and by a save. The form has to be opened first, because it sets up the page
 * globals that the components and the tests read. What comes back is read from the records, the
 * drawn hints and the form's toasts. Hints are drawn on Vue's next tick, so the tests wait for one
 * before they look at the markup.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils';
import { defineComponent, h, nextTick, reactive } from 'vue';
import { afterEach, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { openFakeForm } from './fake-form';
import { field, isValid } from './field';
import { FieldControl } from './field-control';
import FieldList from './FieldList.vue';
import { late } from './late';
import { lateField } from './late-field';
import NothingShown from './NothingShown.vue';
import { fieldComponents } from './components';

// Without this, the fields of one test would stay mounted in the document beside those of the
// next.
enableAutoUnmount(afterEach);

/** A form with a text, a number of a detail card, and fields that aren't shown. */
function open(fields: Record<string, Field>) {
  const form = openFakeForm({ numberbit: 2 }, { bill: { groups: [{ fields: Object.values(fields) }] } });
  // Taken from the page and not from the argument, so that the view and the checks look at the
  // records the form itself holds.
  const records = newApp!.bill!.groups![0]!.fields;
  const names = Object.keys(fields);
  // Place 0 becomes undefined, so the first field is drawn as one of the form and a second one
  // gets index 1, as on a row.
  const view = mount(
    () =>
      names.map((name, place) =>
        h(fieldComponents[name as 'num-box'], { datas: records[place]!, index: place || undefined }),
      ),
    { attachTo: document.body },
  );
  return { form, records, view };
}

it('an input gives a refused key back', async () => {
  const { view, records } = open({ 'num-box': { title: '数量', value: '5' } });
  const input = view.get('input');
  await input.trigger('focus');
  // Focus empties the input although the record came with 5, so typing starts afresh.
  expect([input.element.value, input.element.placeholder]).toEqual(['', '请输入']);
  await input.setValue('1.25');
  await input.setValue('1.25x');
  expect(input.element.value).toBe('1.25');
  // With numberbit 2 a third decimal is refused like the letter before it: input and record both
  // stay at 1.25.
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
  // A function with its own this, since the element being scrolled to is what gets recorded.
  Element.prototype.scrollIntoView = function () {
    broughtIntoView.push(this.textContent);
  };
  expect([window.commitBillVeriffields(), form.toasts()]).toEqual([false, ['名称不可为空']]);
  // The recorded text is the label alone: the field is scrolled to before its hint has been drawn.
  expect(broughtIntoView).toEqual(['名称']);
  await nextTick();
  // Both fields get their hint, though only the first one is toasted. The money value x counts as
  // missing, while the two fields that show nothing don't object.
  expect(view.findAll('[role=alert]').map((hint) => hint.text())).toEqual(['名称不可为空', '金额不可为空']);
});

it('a hint waits for the field to be drawn, and stays until the field passes a check', async () => {
  const datas: Field = reactive({ dbname: 'num1', value: '5', hint: '库存不足' });
  openFakeForm({ numberbit: 2 });
  const view = mount(fieldComponents['num-box'], { props: { datas, index: 0 } });
  expect([datas.value, view.get('[role=alert]').text()]).toEqual(['5.00', '库存不足']);
  // Typing leaves the hint in place. Only the check of the save below, which 4 passes, takes it
  // away.
  await view.get('input').setValue('4');
  expect(view.get('[role=alert]').text()).toBe('库存不足');
  window.commitBillVeriffields();
  await nextTick();
  expect(view.find('[role=alert]').exists()).toBe(false);
});

it('a row’s field shows the hints that are sent to it, and none of them as live markup', async () => {
  const { view, records } = open({
    'input-text': {},
    'num-box': { dbname: 'num1', remark: '<b onclick="x()">a</b>' },
  });
  // The fixture gives no eventMsgName; the record has one by the time its field is mounted.
  app.sendMessage(records[1]!.eventMsgName!, '库存不足');
  // Delivers the waiting message at once, so that the test needn't wait for the poll.
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.get('[role=alert]').text()).toBe('库存不足');
  expect(view.get('.field-remark').html()).toContain('<b>a</b>');
});

it('a hint reaches its own row, also where another list has such a field in the same place', async () => {
  openFakeForm();
  const rows: Field[] = reactive([{ dbname: 'num1' }, { dbname: 'num1' }]);
  // The clock stands still while both fields are mounted. They then share time, dbname and index,
  // and their message names must differ all the same.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  const view = mount(() => rows.map((datas) => h(fieldComponents['num-box'], { datas, index: 0 })));
  clock.mockRestore();
  app.sendMessage(rows[1]!.eventMsgName!, '库存不足');
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.findAll('.field').map((field) => field.classes('failed'))).toEqual([false, true]);
});

it('a text on a row shows a hint that names the field alone', async () => {
  const { view } = open({ 'num-box': {}, 'input-text': { dbname: 'remark' } });
  // The name carries no index, although the text stands at index 1.
  app.sendMessage('remark', '请说明原因');
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.get('[role=alert]').text()).toBe('请说明原因');
});

it.each(['num1__0', 'num1_0'])('the hint %s reaches the field that stands there by now', async (name) => {
  openFakeForm();
  const rows: Field[] = reactive([1, 2].map((id) => ({ id: `${id}`, dbname: 'num1' })));
  // The key keeps the second row's component alive when the first row goes. Its index turns from 1
  // to 0, and it has to answer to the new one.
  const view = mount(() =>
    rows.map((datas, index) => h(fieldComponents['num-box'], { key: datas.id, datas, index })),
  );
  rows.shift();
  await nextTick();
  app.sendMessage(name, '库存不足');
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect(view.get('[role=alert]').text()).toBe('库存不足');
});

it('a save asks the fields directly inside a composite field, and none further down', () => {
  const form = openFakeForm();
  const View = defineComponent<{ control: FieldControl }>({
    props: ['control'] as never,
    setup: ({ control: { datas } }) => {
      // Each child is drawn as a composite again, which gives the three levels nested below.
      return () => h('div', h(FieldList, { fields: datas.children ?? [], component: () => 'composite' }));
    },
  });
  const composite = field(FieldControl, View);
  const inner: Field = reactive({ title: '内' });
  const middle: Field = reactive({ title: '中', children: [inner] });
  const outer: Field = reactive({ title: '外', children: [middle] });
  mount(composite, { props: { datas: outer }, global: { components: { composite } } });
  // The marks add up from the inside out: in the last round all three records are mandatory. The
  // toasts are read after both saves, so they hold what the two said in that round.
  const refusals = [inner, middle, outer].map((record) => {
    record.notnull = true;
    return [Bill.commitBillVeriffields(), window.commitBillVeriffields(), ...form.toasts()];
  });
  // Bill's save asks the outer field alone; the window's also asks the middle one. Neither reaches
  // the innermost, and once the outer field refuses, it speaks for both saves.
  expect(refusals).toEqual([
    [true, true],
    [true, false, '中不可为空'],
    [false, false, '外不可为空', '外不可为空'],
  ]);
});

it('a field that isn’t drawn is judged by the component that would show it', () => {
  openFakeForm({ numberbit: 2 });
  // The last name has no component in the table, and a field without one is accepted.
  const judged = ['num-box', 'hidden-box', 'null-space', 'pnum-box', 'unknown'].map((name) =>
    isValid(fieldComponents[name as 'num-box'], { dbname: 'a', notnull: true }, {}),
  );
  expect(judged).toEqual([false, true, true, true, true]);
});

it('a single field has rules of its own, whether it is drawn or not', async () => {
  class Optional extends FieldControl {
    problem = () => '';
  }
  // The record decides: own gets the lenient rules, and undefined leaves other with those of
  // FieldControl.
  const special = ({ dbname }: Field) => (dbname === 'own' ? Optional : undefined);
  const box = field(FieldControl, NothingShown, special);
  const load = async () => ({ default: box });
  const lateBox = lateField(load);
  const records: Field[] = ['own', 'other'].map((dbname) =>
    reactive({ dbname, title: dbname, notnull: true }),
  );
  const form = openFakeForm();
  const judged = records.map((datas) => {
    const view = mount(box, { props: { datas } });
    const isAccepted = window.commitBillVeriffields();
    // Unmounted before isValid runs, so the second answer comes from the component and the record
    // alone. It adds no toast, which is why other is toasted once.
    view.unmount();
    return [isAccepted, isValid(box, datas, {})];
  });
  expect([judged, form.toasts()]).toEqual([
    [
      [true, true],
      [false, false],
    ],
    ['other不可为空'],
  ]);
  // Mounting starts the load. Afterwards the late component judges both records by the loaded
  // rules, also the one it never drew.
  mount(lateBox, { props: { datas: records[0]! } });
  await flushPromises();
  expect(records.map((datas) => isValid(lateBox, datas, {}))).toEqual([true, false]);
});

it('a view that can’t load tries again when it is tapped, and its field is asked all the same', async () => {
  const form = openFakeForm();
  const Editor = defineComponent<{ control: FieldControl }>(() => () => h('textarea'));
  // The first load fails and the next succeeds, so the button clicked below belongs to the failed
  // state.
  const load = vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue({ default: Editor });
  const datas: Field = { title: '说明', notnull: true };
  const view = mount(field(FieldControl, late<typeof Editor>(load)), { props: { datas } });
  await flushPromises();
  await view.get('button').trigger('click');
  await flushPromises();
  const broughtIntoView = vi.spyOn(Element.prototype, 'scrollIntoView');
  expect([window.commitBillVeriffields(), form.toasts()]).toEqual([false, ['说明不可为空']]);
  // The contexts are the elements that scrollIntoView was called on: the loaded textarea, not the
  // button it replaced.
  expect(broughtIntoView.mock.contexts).toEqual([view.get('textarea').element]);
});
