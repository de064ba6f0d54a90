import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { fieldComponents } from '@/fields/components';
import { detailGroup, openEditor } from './fake-editor';
import GroupSection from './GroupSection.vue';

beforeEach(() => {
  vi.unstubAllGlobals();
  const observer = class {
    observe() {}
    disconnect() {}
  };
  vi.stubGlobal('ResizeObserver', observer);
});

const text = { display: 'editable', uitype: 'text' };

test('cards are drawn once, also where the buttons above them are a field', () => {
  const group = detailGroup({ note: text }, [['甲']], { dbname: 'detaillvf' });
  group.fields.unshift({ dbname: 'ScanfButtonBG' });
  const page = openEditor({ groups: [group] });
  const props = { page, group: page.bill.groups![0]! };
  const view = mount(GroupSection, { props, global: { components: fieldComponents } });
  expect(view.findAll('article')).toHaveLength(1);
});
