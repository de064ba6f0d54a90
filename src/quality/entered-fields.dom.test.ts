import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { ChosenControl } from '@/fields/chosen-control';
import { fieldComponents } from '@/fields/components';
import type { DateControl } from '@/fields/date-control';
import type { FieldControl } from '@/fields/field-control';
import { takeAnswer } from '@/fields/link-answers';
import type { LinkControl } from '@/fields/link-control';
import type { TextareaControl } from '@/fields/plain-controls';
import { presentFields } from '@/fields/present-fields';
import type { RadioControl } from '@/fields/radio-control';
import type { RichTextControl } from '@/fields/rich-text-control';
import type { MultiControl } from '@/fields/tick-control';
import type { Cell, PageDocument } from '@/shell/page-document';
import { BatchForm } from './batch-form';
import { resultKinds } from './field-kinds';

enableAutoUnmount(afterEach);
// The library takes its time on a busy machine.
beforeAll(() => import('@/fields/BillEditor.vue'), 60_000);

const options = [
  { n: '甲', v: 1 },
  { n: '乙', v: 2 },
];

type Enter = (control: never, view: VueWrapper) => unknown;
const type =
  (text: string): Enter =>
  async (_, view) => {
    const input = view.get('input, textarea');
    await input.trigger('focus');
    await input.setValue(text);
    await input.trigger('blur');
  };
const tick = (control: MultiControl) => {
  control.toggle(control.list[1]!);
  control.confirm();
};

test.each<[kind: string, how: string, start: Cell, Enter, entered: string]>([
  ['textbox', 'typed', '', type('划伤'), '划伤'],
  ['textarea', 'typed', '', type('划伤'), '划伤'],
  ['textarea', 'dictated', '', (control: TextareaControl) => control.add('划伤'), '划伤'],
  ['numberbox', 'typed', 1, type('7'), '7.00'],
  ['ratebitbox', 'typed', 1, type('7'), '7.00'],
  ['moneybox', 'typed', 1, type('7'), '7.00'],
  ['intbox', 'typed', 1, type('7'), '7'],
  ['date', 'picked', '2026-01-01', (control: DateControl) => control.take('2026-02-02'), '2026-02-02'],
  ['selectbox', 'chosen', 1, (control: ChosenControl) => control.take('乙', '2'), '2'],
  ['checkboxs', 'ticked', '1', tick, '1,2'],
  ['radioboxs', 'chosen', 1, (control: RadioControl) => control.choose(options[1]!), '2'],
  ['linkbox', 'scanned', 1, (control: LinkControl) => control.takeScan({ id: 2, name: '乙' }), '2'],
  [
    'linkbox',
    'picked',
    1,
    (control: LinkControl) => takeAnswer(control, { cbModel: 'radioCb', text: '乙', value: 2 }),
    '2',
  ],
  ['editorbox', 'written', '', (control: RichTextControl) => control.edit('<p>划伤</p>'), '<p>划伤</p>'],
])(
  'what was entered in a %s (%s) stands when the products come anew',
  async (uitype, _, start, enter, entered) => {
    const lines = (remark: string) =>
      detailGroup(
        {
          '-Id': {},
          entry: { uitype, source: { options }, display: 'editable' },
          remark: { uitype: 'textbox' },
          '-unitname': {},
          '-a': {},
          '-b': {},
        },
        [[5, start, remark, '台', '', '']],
      );
    const page = openEditor({ groups: [{ fields: [] }, lines('')] }, { page: new BatchForm() }) as BatchForm;
    const shown = (name: string) =>
      String(page.detailList[0]!.details.find(({ dbname }) => dbname === name)!.value);
    const [, datas] = page.detailList[0]!.details;
    const component = fieldComponents[resultKinds[uitype] as 'input-text'];
    const view = mount(component, {
      props: { datas: datas!, index: 0, position: 0 },
      attachTo: document.body,
    });
    const [control] = await vi.waitUntil(() => {
      const found: FieldControl[] = presentFields('entry');
      return found.length && found;
    });
    await flushPromises();
    await enter(control as never, view);
    expect(shown('entry')).toBe(entered);
    const callback = { newbill: { groups: [{ fields: [] }, lines('急')] } };
    page.updateBillDatasToDatas({ header: {}, body: { callback } } as unknown as PageDocument);
    expect([shown('entry'), shown('remark')]).toEqual([entered, '急']);
  },
);
