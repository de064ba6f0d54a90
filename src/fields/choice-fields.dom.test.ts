/*
 * Draws a choice field on the page and lets the server's answer replace the field's record while
 * the user is in the middle of choosing. A new record gets a new component, so the open options,
 * or the callback that another page will answer, have to outlive the component that began them.
 * The tests look at the whole document, because the options are not sought inside the field's own
 * view.
 */
import { enableAutoUnmount, mount, type VueWrapper } from '@vue/test-utils';
import { h, nextTick } from 'vue';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { fieldComponents } from './components';
import { openFakeForm } from './fake-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

// Takes each view off the document after its test, so that the searches of the whole document find
// no fields of earlier tests.
enableAutoUnmount(afterEach);

/** A form with one field, drawn as pages draw them: a new record gets a component of its own. */
function open(component: string, field: Field, events: object = {}) {
  openFakeForm({}, { bill: { groups: [{ fields: [field] }] } });
  const { fields } = newApp!.bill!.groups![0]!;
  let key = 0;
  // Gives each record a key of its own. Putting another record into the list changes the key, and
  // the old component is thrown away instead of being updated.
  const keys = new WeakMap<Field, number>();
  const view = mount(
    () => {
      // Read while drawing, so that a replaced record leads to a new drawing.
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
  // The search ignores case and finds its text anywhere in "Option 2" and "Option 20".
  expect(texts('.choice')).toEqual(['Option 2', 'Option 20']);
  document.querySelectorAll<HTMLElement>('.choice')[1]!.click();
  await nextTick();
  // The options are numbered from 0, so "Option 20" has the value 19, which the field holds as
  // text.
  expect([fields[0]!.value, view.get('button').text()]).toEqual(['19', 'Option 20']);
  expect(chosen).toHaveBeenCalledOnce();
  expect(document.body.className).not.toContain('no-scroll');
});

/**
 * The page stands still just while options are open, so its class tells whether they are.
 */
const isOpen = () => document.body.classList.contains('no-scroll');

describe('an answer that makes a field anew while its options are open', () => {
  const source = { options: [{ n: 'A', v: 1 }, { n: 'B', v: 2 }] }; // prettier-ignore

  async function answer(change: Partial<Field>, before?: (view: VueWrapper) => Promise<void>) {
    const { view, fields } = open('select-box', { dbname: 'node', value: 1, source });
    await view.get('button').trigger('click');
    await before?.(view);
    // Taken before the answer comes: the later tap must count on the very element that the user
    // already sees.
    const option = document.querySelectorAll<HTMLElement>('.choice')[1]!;
    // The options are copied, so that they are equal in content but not the same objects.
    fields[0] = { ...fields[0]!, source: structuredClone(source), ...change };
    // A timer runs after the pending promises, so the new drawing is done by then.
    await new Promise((resolve) => setTimeout(resolve));
    return { option, field: fields[0]! };
  }

  it('leaves them open where they are the same, and the one that is tapped then counts', async () => {
    const { option, field } = await answer({ title: '下级节点' });
    expect([isOpen(), texts('h2')]).toEqual([true, ['下级节点']]);
    // Goes to the new record, though the options were opened from the old one.
    option.click();
    await nextTick();
    expect([field.text, isOpen()]).toEqual(['B', false]);
  });

  it.each<[what: string, change: Partial<Field>]>([
    ['offers others', { source: { options: source.options.slice(1) } }],
    ['is locked', { display: 'readonly' }],
    ['is hidden', { visible: false }],
  ])('closes them where the field %s', async (_what, change) => {
    await answer(change);
    expect(isOpen()).toBe(false);
  });

  it('opens none that the user has closed', async () => {
    await answer({}, async () => {
      // Cancelling comes before the answer, and the new component must not bring the options back.
      document.querySelector<HTMLElement>('.choice-cancel')!.click();
      await nextTick();
    });
    expect(isOpen()).toBe(false);
  });
});

it('an answer of the server between a tap and the choice loses neither', async () => {
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const chosen = vi.fn();
  const field: Field = { dbname: 'company', url: 'http://erp/a.ashx', visible: true };
  const { view, fields } = open('link-box', field, { onApplyusercallback: chosen });
  // Stands in for the host's opening of a page; the second argument is the address, which carries
  // the name for the reply.
  const opened = (ui.CQVMLPageHandle = vi.fn());
  await view.get('button').trigger('click');
  await vi.waitFor(() => expect(opened).toHaveBeenCalled());
  const [, cbName] = /cbName=(.*)/.exec(opened.mock.lastCall![1]) ?? [];

  // Replaces the record while the other page is open, so the component that asked is gone when the
  // reply arrives.
  fields[0] = { ...fields[0]!, title: '供应商', notnull: true };
  await nextTick();
  app.sendMessage(cbName!, { cbModel: 'radioCb', text: '甲公司', value: 7 });
  // Has the waiting message delivered now.
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  // The value is in the new record, along with the title that the server changed, and the callback
  // ran once.
  expect([fields[0]!.value, view.text()]).toEqual([7, '供应商甲公司']);
  expect(chosen).toHaveBeenCalledOnce();
});
