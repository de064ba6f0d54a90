import { afterAll, beforeAll, expect, test } from 'vitest';
import { formValues, TestClient } from '../test-client.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const open = async (page = 'Fields') =>
  (await client.post(`sysn/view/samples/${page}.ashx`)).body.bill!.groups!;

test('a form that is opened again holds what was saved, also to be read', async () => {
  const posted = { ...formValues(await open()), textbox: '托盘', textbox2: '', selectbox: '3' };
  await client.post('sysn/view/samples/Fields.ashx', { command: 'SysBillSave', values: posted });
  expect(formValues(await open())).toEqual(posted);
  expect(formValues(await open('FieldsRead'))).toEqual(posted);
});
