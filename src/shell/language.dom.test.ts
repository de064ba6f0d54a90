/*
 * Translates words through the functions on window, first from the language in the fake host's
 * store, then from the one in the page document. The stored text is remembered in languageData,
 * which has to be emptied before a changed store is read again.
 */
import { beforeEach, expect, test } from 'vitest';
import { languageText, openFakePage } from './fake-page';
import { mountPage } from './page';
import { currentWindow } from './surface';

/**
 * Two entries differ from the fixed words of the page document, and one is empty, so the results
 * show which source a word came from.
 */
const list = {
  客户: 'Customer',
  审批记录: 'Log',
  共: 'Total',
  空: '',
  '(升)': '(up)',
  按: 'By ',
  排序: ' order',
};
/**
 * Objects inherit "toString", so a lookup that didn't ask for own properties would return a
 * function here.
 */
const chinese = ['客户', '审批记录', '共', '空', 'toString'];
const translated = () => chinese.map((word) => window.loadInternationalWord(word));

beforeEach(() => {
  // An empty text means "not read yet"; null would mean that the host has no language.
  window.languageData = '';
});

test('the stored language serves until the page has a document with one', async () => {
  const page = openFakePage({ qvml: { header: {}, body: {}, language: languageText(list) } }, {});
  expect(translated()).toEqual(chinese);
  page.store.language = languageText({ 客户: 'Client' });
  expect(translated()[0], 'read once for each page').toBe('客户');
  window.languageData = '';
  expect(translated()[0]).toBe('Client');

  await window.___plusReady();
  expect(translated()[0]).toBe('Client');
  // The document's language is looked up through __currwin; until that is set, the stored one
  // answers.
  window.__currwin = currentWindow();
  window.languageObj = { languageType: 'en' };
  // The fixed words win over the list, even with an empty text, while an empty text in the list
  // gives the word back.
  expect(translated()).toEqual(['Customer', 'Approval Record', '', '空', 'toString']);
  expect(['Customer', 'Approval Record'].map(window.loadChineseWord)).toEqual(['客户', 'Approval Record']);
  window.languageObj = { languageType: 'cn' };
  expect(translated()).toEqual(chinese);
});

test('sort labels lose everything but the name of their field', () => {
  openFakePage({}, {});
  const labels = ['按金额排序(升)', '按金额排序(降)', 'Sorted by Price(rise)', 'orted by Price(drop)'];
  expect(labels.map(window.convertLangSort)).toEqual(['金额', '金额', 'Price', 'Price']);
});

test('private scripts may ask the root of any page for a word', () => {
  openFakePage({}, { language: languageText({ 新增: 'New' }) });
  window.__currwin = currentWindow();
  mountPage({}, { render: () => null });
  const root = window.newApp!;
  expect([root.loadInternationalWord!('新增'), root.loadChineseWord!('New')]).toEqual(['New', '新增']);
});
