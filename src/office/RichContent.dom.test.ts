import { expect, test } from 'vitest';
import { mount } from '@vue/test-utils';
import { openFakePage } from '@/shell/fake-page';
import RichContent from './RichContent.vue';

const root = 'http://erp.example:8080';

test('a text is cleaned, and its links open outside the client', () => {
  const page = openFakePage({}, { hosturl: `${root}/sysa`, session: 's1' });
  info.hosturl = `${root}/sysa`;
  const text = `<p onclick="alert(1)"><img src=x onerror="alert(1)"><a href="'http://x.example/a'"><b>there</b></a>
    <a href="/files/a.doc">a</a></p>`;
  const shown = mount(RichContent, { props: { text, small: true }, attachTo: document.body });
  expect(shown.html()).not.toMatch(/alert|href/);
  page.asked();
  shown.get('b').element.click();
  shown.findAll('a')[1]!.element.click();
  expect(page.asked()).toEqual([
    ['openWebVC', 'http://x.example/a'],
    ['openWebVC', `${root}/files/a.doc`],
  ]);
});
