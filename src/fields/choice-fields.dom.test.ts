import { mount } from '@vue/test-utils';
import { h, nextTick } from 'vue';
import { expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { fieldComponents } from './components';
import { openFakeForm } from './fake-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/** A form with one field, drawn as pages draw them: a new record gets a component of its own. */
function open(component: string, field: Field, events: object = {}) {
  openFakeForm({}, { bill: { groups: [{ fields: [field] }] } });
  const { fields } = newApp!.bill!.groups![0]!;
  let key = 0;
  const keys = new WeakMap<Field, number>();
  const view = mount(
    () => {
      const [datas] = fields as [Field];
      if (!keys.has(datas)) keys.set(datas, key++);
      return h(fieldComponents[component as 'select-box'], { key: keys.get(datas), datas, ...events });
    },
    { attachTo: document.body },
  );
  return { fields, view };
}

const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim());

it('a tap on a choice brings up its options, over a page that stands still', async () => {
  const options = Array.from({ length: 20 }, (_, v) => ({ n: `Option ${v + 1}`, v }));
  const chosen = vi.fn();
  const { view, fields } = open(
    'select-box',
    { title: '币种', source: { options } },
    { onApplytypecallback: chosen },
  );
  expect(texts('.choice')).toEqual([]);
  await view.get('button').trigger('click');
  expect([texts('h2'), texts('.choice').length]).toEqual([['币种'], 20]);
  expect(document.body.className).toContain('no-scroll');

  const search = document.querySelector<HTMLInputElement>('[type=search]')!;
  search.value = 'option 2';
  search.dispatchEvent(new Event('input'));
  await nextTick();
  expect(texts('.choice')).toEqual(['Option 2', 'Option 20']);
  document.querySelectorAll<HTMLElement>('.choice')[1]!.click();
  await nextTick();
  expect([fields[0]!.value, view.get('button').text()]).toEqual(['19', 'Option 20']);
  expect(chosen).toHaveBeenCalledOnce();
  expect(document.body.className).not.toContain('no-scroll');
});

it('an answer of the server between a tap and the choice loses neither', async () => {
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const chosen = vi.fn();
  const field: Field = { dbname: 'company', url: 'http://erp/a.ashx', visible: true };
  const { view, fields } = open('link-box', field, { onApplyusercallback: chosen });
  const opened = (ui.CQVMLPageHandle = vi.fn());
  await view.get('button').trigger('click');
  await vi.waitFor(() => expect(opened).toHaveBeenCalled());
  const [, cbName] = /cbName=(.*)/.exec(opened.mock.lastCall![1]) ?? [];

  fields[0] = { ...fields[0]!, title: '供应商', notnull: true };
  await nextTick();
  app.sendMessage(cbName!, { cbModel: 'radioCb', text: '甲公司', value: 7 });
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  expect([fields[0]!.value, view.text()]).toEqual([7, '供应商甲公司']);
  expect(chosen).toHaveBeenCalledOnce();
});
