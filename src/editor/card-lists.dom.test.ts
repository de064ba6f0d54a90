import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import { fieldComponents } from '@/fields/components';
import type { Field } from '@/shell/page-document';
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

function show(name: string, above: Field[] = []) {
  const group = detailGroup({ note: text }, [['甲']], { dbname: name, nshow: true });
  group.fields.unshift(...above);
  const page = openEditor({ caption: '入库申请', groups: [group] });
  const props = { page, group: page.bill.groups![0]! };
  const view = () => mount(GroupSection, { props, global: { components: fieldComponents } });
  return { page, view };
}

test('cards are drawn once, also where the buttons above them are a field', () => {
  const { view } = show('kuinlist', [{ dbname: 'ScanfButtonBG' }]);
  expect(view().findAll('article')).toHaveLength(1);
});

test('the workers of a construction have cards of their own, which their script fills in and adds', async () => {
  const { page, view } = show('ConstructionReportLaborCost');
  page.topbar.topbarTitle = '施工汇报添加';
  const card = fakeCard({ hours: '8' });
  Object.assign(card.details[0]!, { uitype: 'numberbox', display: 'editable' });
  page.detailListMX1 = [card];
  expect(view().find('button.detail-add').exists()).toBe(false);

  const listAddCarDetail = vi.fn();
  vi.stubGlobal('listAddCarDetail', listAddCarDetail);
  const inputtextendResult = vi.fn();
  vi.stubGlobal('inputtextendResult', inputtextendResult);
  const list = view();
  await list.get('input').trigger('blur');
  await list.get('button.detail-add').trigger('click');
  expect(inputtextendResult.mock.calls).toEqual([[page.detailListMX1[0]!.details[0], 0, undefined]]);
  expect(listAddCarDetail).toHaveBeenCalledOnce();
  expect(list.find('.swipe-buttons button').exists()).toBe(false);
});
