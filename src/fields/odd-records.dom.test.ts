/*
 * Mounts the registered field components, except the signature, with records that lack members,
 * hold null or carry markup in their texts. Each must draw them without warnings, answer the
 * form's check and let no markup become elements.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { expect, it, vi } from 'vitest';
import { reactive } from 'vue';
import type { Field } from '@/shell/page-document';
import { fieldComponents } from './components';
import { openFakeForm } from './fake-form';

const hostile = '<img src=x onerror="hit()"><script>hit()</script><a href="javascript:hit()">x</a>';
const texts = {
  title: hostile,
  value: hostile,
  text: hostile,
  unit: hostile,
  remark: hostile,
  hint: hostile,
};
const records: Field[] = [
  {},
  { value: null, text: null, defvalue: null, source: null, listview: null, typejson: null } as never,
  { dbname: null, unit: null, remark: null, files: '', images: '' } as never,
  { ...texts, dbname: '!Gxbz', formathtml: hostile, source: { options: [{ n: hostile, v: 1 }] } },
  { ...texts, dbname: '!Gxbz', display: 'readonly' },
];

// A signature needs a canvas, which isn't there without a browser.
const { 'sign-board': _, ...components } = fieldComponents;

it.each(Object.entries(components))(
  '%s shows odd records without harm, and lets the form ask its fields',
  async (_name, component) => {
    Element.prototype.scrollIntoView = () => {};
    const warn = vi.spyOn(console, 'warn');
    openFakeForm({ numberbit: 2 });
    // Each view gets its own shallow copy, so that what a component writes into its record doesn't
    // reach the next test.
    const views = records.map((datas) =>
      mount(component as never, {
        props: { datas: reactive({ ...datas }) } as never,
        attachTo: document.body,
        global: { components: fieldComponents },
      }),
    );
    // Parts that load later must be drawn before the document is searched.
    await vi.dynamicImportSettled();
    await flushPromises();
    expect(window.commitBillVeriffields()).toBe(true);
    expect(document.querySelectorAll('script, [onerror], [href^="javascript"]')).toHaveLength(0);
    expect(warn).not.toHaveBeenCalled();
    // The views hang in the shared body, where the next component's search would find them.
    for (const view of views) view.unmount();
  },
);
