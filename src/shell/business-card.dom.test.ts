/*
 * Runs the handler that fills forms from a scanned business card against small documents made up
 * for each case, and compares the field values afterwards. Fields start out as 'sent', so a value
 * that is still 'sent' shows that the handler left the field alone. The scan is handed over
 * through window.ScanObject, which must be empty again after each document.
 */
import { expect, test } from 'vitest';
import { businessCardMembers } from './business-card';
import type { Field } from './page-document';

/**
 * Lists hold several different texts so that a mix-up of first, second and joined values shows.
 */
const card: BusinessCard = {
  name: ['王小明', '李强'],
  organization: ['远达贸易'],
  title: ['经理', '顾问'],
  telephone: ['021-1', '021-2', '021-3'],
  cellphone: ['138', '139'],
  fax: ['021-9'],
  email: ['w@example.com'],
  address: ['上海市', '南京路1号'],
  postcode: ['200000'],
  url: ['www.example.com'],
  qq: ['10001'],
  weixinAcc: ['wx1'],
  other: ['茶叶', '瓷器'],
};

/**
 * Expected alike in the three groups that take contact data; phone2 is the second telephone
 * number.
 */
const contact = {
  job: '经理',
  phone: '021-1',
  phone2: '021-2',
  mobile: '138',
  email: 'w@example.com',
  fax: '021-9',
  qq: '10001',
  weixinAcc: 'wx1',
};

const person = { person_name: '王小明', pym: 'wangxiaoming' };

/** Fills a group of fields with these names, each of which holds "sent" at first. */
async function fill(group: string, names: string[], scan: Window['ScanObject']) {
  // The group before this one has null as its fields, which the handler must step over.
  const fields: Field[] = names.map((id) => ({ id, value: 'sent' }));
  window.ScanObject = scan;
  const body = {
    model: 'bill',
    bill: {
      groups: [
        { id: 'first', fields: null as never },
        { id: group, fields },
      ],
    },
  };
  await businessCardMembers.onCQVMLPageHandle({ header: {}, body });
  expect(window.ScanObject).toBeFalsy();
  return fields;
}

const values = (fields: Field[]) => Object.fromEntries(fields.map(({ id, value }) => [id, value]));

// The keys of the expected record also name the fields of the form. An empty telephone text counts
// as none and leaves 'sent'; without a name, the last of the other texts, 张三, becomes the person.
test.each<[string, BusinessCard, Record<string, string>]>([
  [
    'custom_Info',
    card,
    {
      ...contact,
      name: '远达贸易',
      pym: 'yuandamaoyi',
      address: '上海市南京路1号',
      zip: '200000',
      url: 'www.example.com',
      mobile2: 'sent',
    },
  ],
  [
    'custom_Info',
    { name: ['王小明'], telephone: [''] },
    { name: '王小明', pym: 'wangxiaoming', phone: 'sent' },
  ],
  ['preson', card, { ...contact, ...person, zip: '200000' }],
  ['work', card, { product: '茶叶 瓷器' }],
  ['person_Info', card, { ...contact, ...person, mobile2: '139', intro: '茶叶 瓷器', zip: 'sent' }],
  ['person_Info', { other: ['茶叶', '张三'] }, { person_name: '张三', pym: 'zhangsan' }],
  ['person_Info', {}, { person_name: 'sent', pym: 'sent', intro: 'sent' }],
  ['another', card, { name: 'sent' }],
])('fills the group %s', async (group, result, expected) => {
  expect(values(await fill(group, Object.keys(expected), { type: 1, result }))).toEqual(expected);
});

// The customer is filled in only for type 3 and only when the scan names one; either condition
// missing leaves the field as sent.
test('a contact belongs to the customer that the scan names', async () => {
  const company = { company: 7, companyname: '远达贸易' };
  const filled = { id: 'company', value: 7, text: '远达贸易' };
  const untouched = { id: 'company', value: 'sent' };
  expect(await fill('person_Info', ['company'], { type: 3, result: {}, ...company })).toEqual([filled]);
  expect(await fill('person_Info', ['company'], { type: 3, result: {} })).toEqual([untouched]);
  expect(await fill('person_Info', ['company'], { type: 1, result: {}, ...company })).toEqual([untouched]);
});

// A message has no groups to fill, yet it clears the card, so a later form can't receive it.
test('the next answer uses the card up, whatever it is', async () => {
  expect(await fill('custom_Info', ['name'], null)).toEqual([{ id: 'name', value: 'sent' }]);
  window.ScanObject = { type: 1, result: card };
  await businessCardMembers.onCQVMLPageHandle({ header: {}, body: { model: 'message' } });
  expect(window.ScanObject).toBeNull();
});
