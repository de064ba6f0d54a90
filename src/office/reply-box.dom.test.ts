import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import ReadersSheet from './ReadersSheet.vue';
import ReplyBox from './ReplyBox.vue';

let page: FakePage;
beforeEach(() => {
  page = openFakePage();
});

const area = () => document.getElementById('dataArea')!;
const button = (name: string) => document.querySelector<HTMLElement>(`[aria-label="${name}"]`)!;

const isShown = () => document.querySelector<HTMLElement>('.reply-veil')!.style.display !== 'none';

/** The host has heard something. */
function say(message: string): void {
  const [id] = page.sent();
  page.answer(id, { message });
}

function resize(height: number): void {
  window.innerHeight = height;
  window.dispatchEvent(new Event('resize'));
}

test('a reply is typed and spoken; it stays until the page clears it', async () => {
  window.innerHeight = 700;
  const box = mount(ReplyBox);
  box.vm.showComment(7);
  await flushPromises();
  area().textContent = '好的';
  for (const text of ['，明天', '<b>见</b>']) {
    button('语音输入').click();
    say(text);
  }
  button('发送').click();
  expect(box.emitted('sendmsg')).toEqual([[{ msg: '好的，明天<b>见</b>' }]]);

  // The tap on a button has closed the keyboard; the next time, the user has.
  resize(400);
  resize(700);
  await flushPromises();
  expect([isShown(), box.vm.index]).toEqual([true, 7]);
  resize(400);
  await flushPromises();
  expect(isShown()).toBe(true);
  resize(700);
  await flushPromises();
  expect(isShown()).toBe(false);
  box.vm.showComment(8);
  expect(area().textContent).toContain('明天');
  box.vm.clear();
  button('发送').click();
  expect(box.emitted('sendmsg')![1]).toEqual([{ msg: '' }]);
  box.unmount();
});

test('on iPhones, the box closes when the focus leaves for anything but the reply', async () => {
  info.IsIOS = () => true;
  document.body.innerHTML = '<button></button><input>';
  const [opener, input] = Array.from(document.body.children) as HTMLElement[];
  const box = mount(ReplyBox);
  area().tabIndex = 0;
  opener!.focus();
  box.vm.showComment(1);
  area().focus();
  await flushPromises();
  expect(isShown()).toBe(true);
  opener!.focus();
  input!.focus();
  await flushPromises();
  expect(isShown()).toBe(false);
  box.unmount();
});

const person = (Name: string) => ({ Name, HeadPortrait: 'a.png', Position: '', ReadTime: '' });
const names = () => Array.from(document.querySelectorAll('.person-name > b'), (one) => one.textContent);
const tapTab = (place: number) => document.querySelectorAll<HTMLElement>('[role="tab"]')[place]!.click();

test('the readers begin with those who still have to read', async () => {
  const sheet = mount(ReadersSheet);
  const open = async () => {
    sheet.vm.showBar([person('赵')], [person('钱'), person('孙')], 'http://erp/', '互动查看');
    await flushPromises();
  };
  await open();
  expect(names()).toEqual(['钱', '孙']);
  tapTab(1);
  await flushPromises();
  expect(names()).toEqual(['赵']);
  page.asked();
  sheet.vm.hideBar();
  expect(page.asked()).toEqual([['changeStatusBar', '#ffffff']]);
  await open();
  expect(names()).toEqual(['钱', '孙']);
});
