import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import { formValues, TestClient } from '../test-client.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const folder = 'sysn/view/store/caigou/';
const refresh = { command: 'SYSBillFieldCallBack', event: 'OnScanfChildrenRefresh' };

/** An open order form, which posts what it shows. */
class Form {
  private constructor(
    readonly page: string,
    public groups: Group[],
  ) {}

  static async open(query: string): Promise<Form> {
    let page = `${folder}caigoubill.ashx?${query}`;
    let { body } = await client.post(page);
    // An order that was submitted has a page of its own.
    const [, address] = /^app\.OpenUrl\("(.*)"\)$/.exec(body.callback?.scripttext ?? '') ?? [];
    if (address) ({ body } = await client.post((page = address)));
    return new Form(page, body.bill!.groups!);
  }

  field(name: string): Field {
    return this.groups.flatMap(({ fields }) => fields).find(({ dbname }) => dbname === name)!;
  }

  set(name: string, value: string | number): void {
    this.field(name).value = value;
  }

  /** One column of the lines. */
  column(name: string): unknown[] {
    const { headers, rows } = this.field('caigoulist').listview!;
    return rows.map((row) => row[headers.findIndex(({ dbname }) => dbname === name)]);
  }

  type(row: number, name: string, value: string | number): void {
    const { headers, rows } = this.field('caigoulist').listview!;
    rows[row]![headers.findIndex(({ dbname }) => dbname === name)] = value;
  }

  post<T = PageDocument>(ask: Parameters<TestClient['post']>[1] = {}, page = this.page): Promise<T> {
    return client.post<T>(page, { ...ask, values: { ...formValues(this.groups), ...ask.values } });
  }

  /** Asks for the lines; the answer counts when it is taken. */
  async refresh(): Promise<() => void> {
    const answer = await this.post(refresh);
    const [details] = answer.body.callback!.newbill!.groups!;
    return () =>
      void (this.groups = this.groups.map((group) => (group.dbname === details!.dbname ? details! : group)));
  }

  async save(values: Record<string, unknown> = {}): Promise<string> {
    const answer = await this.post<PageDocument | string>({ command: 'SysBillSave', values });
    if (typeof answer === 'string') return answer;
    const { message, callback } = answer.body;
    return message?.text ?? callback?.scripttext ?? callback!.newbill!.layers![0]!.title!;
  }
}

const scan = async (code: string, lists: object): Promise<PageDocument> =>
  client.post(`${folder}CaiGouBillScan.ashx`, {
    command: 'sys.global.pagescanfcallback',
    values: { __currcodetext: code, ...lists },
  });

test('a save is refused until it is right, asks where it must, and changes the order', async () => {
  const form = await Form.open('lines=20');
  const faults: [name: string, value: string, message: RegExp][] = [
    ['company', '', /供应商/],
    ['delivery', '2020-01-01,2020-01-02', /到货期限/],
    ['hl', '0', /汇率/],
  ];
  for (const [name, value, message] of faults) {
    const right = form.field(name).value!;
    form.set(name, value);
    expect(await form.save()).toMatch(message);
    form.set(name, right);
  }
  form.type(3, 'num1', 0);
  expect(await form.save()).toMatch(/数量必须大于0/);

  form.type(3, 'num1', 5000000);
  const [, sign] = /breakcallbacksign='(\w{32})'/.exec(await form.save())!;
  expect(await form.save()).toContain('<ajaxscript>');
  expect(await form.save({ [`sysbreakscriptitem_${sign}`]: '1' })).toBe('采购结算');

  form.type(3, 'num1', 5);
  expect(await form.save()).toBe('采购结算');
  expect(await form.save({ approver: '1', paydate: '2999-01-01' })).toMatch(
    /^ui\.toast.*RefreshPage.*ui\.close/,
  );
  const saved = await Form.open('ord=301');
  expect(saved.page).toContain('CaiGouDetails');
  expect(saved.column('num1')).toEqual(form.column('num1'));
});

test('whoever saves second is told, and changes nothing', async () => {
  const [first, second] = [await Form.open('ord=300'), await Form.open('ord=300')];
  const temporary = { command: 'OnTempSave' };
  first.set('title', 'first');
  second.set('title', 'second');
  expect((await first.post(temporary)).body.message!.target).toBe('close');
  expect((await second.post(temporary)).body.callback!.scripttext).toContain('app.uiConfirm');
  expect((await Form.open('ord=300')).field('title').value).toBe('first');
});

test('the fields that depend on the supplier follow it, and the lines stay out of it', async () => {
  const form = await Form.open('lines=3');
  form.set('company', 11);
  const { layouts, newbill } = (await form.post({ command: 'SYSBillFieldCallBack', event: 'CompanyChange' }))
    .body.callback!;
  expect(layouts!.map(({ dbname }) => dbname)).toEqual(form.groups.map(({ dbname }) => dbname));
  const changed = new Map(
    newbill!.groups!.flatMap(({ fields }) => fields).map((field) => [field.dbname, field]),
  );
  expect(changed.get('bz')!.text).toBe('美元');
  expect(changed.get('hl')!.value).toBeGreaterThan(5);
  expect(changed.get('person')!.source!.options!.length).toBeGreaterThan(0);
  expect(changed.has('caigoulist')).toBe(false);
});

test('scanned lines reach the form, whatever overtakes what', async () => {
  const [one, two] = await client.service<{ code: string }[]>('codes');
  const form = await Form.open('lines=0');
  const overlay = await form.post({}, `${folder}CaiGouBillScan.ashx`);
  const sheet = formValues(overlay.body.bill!.groups!);

  // The second code is read, and asked for, before the first answer is taken.
  await scan(one!.code, sheet);
  const early = await form.refresh();
  await scan(two!.code, sheet);
  const late = await form.refresh();
  late();
  early();
  (await form.refresh())();
  expect(form.column('num1')).toEqual([1, 1]);

  // A quantity typed since then stays; the same code again counts one more.
  form.type(1, 'num1', 150);
  (await form.refresh())();
  await scan(two!.code, sheet);
  (await form.refresh())();
  expect(form.column('num1')).toEqual([1, 151]);

  expect((await scan('0000', sheet)).body.message!.text).toContain('0000');
  const [id] = form.column('id');
  const quantities = { ...sheet, scanlist: `id\u0001\u0003num1\u0002\u0004${id}\u0001\u00030` };
  await client.post(`${folder}CaiGouBillScan.ashx`, { command: 'SysBillSave', values: quantities });
  (await form.refresh())();
  expect(form.column('num1')).toEqual([151]);
});

test('a line comes back changed from its own page', async () => {
  const form = await Form.open('lines=13');
  const row = 12;
  const values = { __selectlistid: form.column('id')[row] };
  const opens = await form.post({ command: 'SysBillMobileShowMoreEditPage', values });
  const [, address] = /app\.OpenUrl\("(.*)"\)/.exec(opens.body.callback!.scripttext!)!;
  const page = client.root + address;
  const line = formValues((await form.post({}, page)).body.bill!.groups!);
  const save = async (changes: object) =>
    JSON.stringify(await client.post(page, { command: 'SysBillSave', values: { ...line, ...changes } }));

  expect(await save({ num1: 0 })).toContain('数量必须大于0');
  expect(await save({ priceAfterTax: 9999 })).toContain('<ajaxscript>');
  expect(await save({ num1: 7, priceAfterTax: 700, Concessions: 14 })).toContain('ui.close');
  (await form.refresh())();
  const names = ['num1', 'priceAfterDiscountTax', 'money1'];
  expect(names.map((name) => form.column(name)[row])).toEqual([7, 698, 4886]);
});
