/*
 * Drives `Bill.doFieldCallBack` from event to changed form on a fake page whose `post` is a mock.
 * `openBill` sets up the page and a reactive form, `answered` raises an event with a canned answer
 * and hands back the groups that result, and `layout` builds such an answer for a single group.
 * The tests cover what is posted, how entries match fields by place or by name, how numbers are
 * written, which hook goes first, and what happens to late, outdated or refused answers. Form,
 * hooks and mock are shared through `window` and the module, so each test opens its bill before
 * raising an event. The last test covers notices that a user can silence.
 */
import { reactive } from 'vue';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { lastRequest, readEnvelope } from '@/shell/fake-post';
import { privateScript } from '@/shell/private-script';
import type { CallbackRecord, Field, FieldLayout, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { installDocumentHelpers } from './document';

// Replaces `post` alone; the module's other exports stay real, so the code that builds a request
// still runs.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
let host: FakePage;

/** Opens a bill page with these groups. */
function openBill(groups: Group[], version = 'net', title = '合同', numberbit = 1): Group[] {
  const bill = { value: 17, ui: { title }, groups };
  const qvml = { header: { version, numberbit }, body: { bill }, url: 'http://erp/page.ashx' };
  const store = { hosturl: 'http://erp/sysa', user: '63' };
  host = openFakePage({ qvml, url: 'http://erp/page.ashx?ord=1' }, store);
  installDocumentHelpers();
  // Decimals by kind of number. The table of attributes below counts on them: with money at 2, an
  // amount of 12 is written as 12.00.
  Bill.dot = { number: 1, money: 2, storeprice: 4 };
  // As on real pages, the root's bill is that of the document.
  window.newApp = reactive({ bill: windowDocument()!.body.bill });
  // Gives the reactive groups, not the literals passed in. Vue keeps one proxy for each raw
  // object, so `toBe` on these tells whether the record underneath is still the same.
  return window.newApp.bill!.groups!;
}

/** Raises an event, lets the server answer it, and gives the form's groups. */
async function answered(callback: CallbackRecord, event = 'Change'): Promise<Group[]> {
  posted.mockResolvedValue({ header: {}, body: { callback } } as PageDocument);
  Bill.doFieldCallBack(event);
  await settled();
  // Read anew from the page, since taking an answer puts another array in the place of the old
  // groups.
  return window.newApp!.bill!.groups!;
}
/**
 * `doFieldCallBack` returns nothing to wait for. A timer fires after the promise callbacks already
 * queued, and those they queue in turn, so a mocked answer has been taken by then.
 */
const settled = () => new Promise((done) => void setTimeout(done));
const firstValue = async () => {
  await settled();
  return window.newApp!.bill!.groups![0]!.fields[0]!.value;
};

const names = (groups: Group[]) => groups.map(({ fields }) => fields.map(({ dbname }) => dbname).join());
const layout = (...fields: FieldLayout[]) => ({ layouts: [{ visible: true, fields }] });

beforeEach(() => {
  posted.mockReset();
  // The hooks live on `window` and would outlast their test. Their mere presence changes the path
  // of an answer, so they are deleted.
  for (const hook of ['checkIsUpdateGruops', 'radioChange', 'updateBillGroup', 'productChange'] as const) {
    delete window[hook];
  }
});

describe('a field callback', () => {
  it('leaves a field alone where the layout only keeps its place', async () => {
    const fields = [
      { dbname: 'a', visible: true },
      { dbname: 'b', visible: true },
    ];
    openBill([{ fields }]);
    // The first entry has no `nshow`. Taken as an ordinary entry it would set `visible` to
    // undefined, so the true expected below shows that it was passed over.
    const [group] = await answered(layout({ keepsPlace: true } as FieldLayout, { nshow: false }));
    expect(group!.fields.map(({ visible }) => visible)).toEqual([true, false]);
  });

  it('posts the form with its event', async () => {
    openBill([{ dbname: 'base', fields: [{ dbname: 'a', value: 'x' }] }]);
    await answered({}, 'Change');
    const { pairs, ...request } = lastRequest();
    expect(request).toMatchObject({
      url: 'http://erp/page.ashx?ord=1',
      // The next tap needn't wait.
      options: { unguarded: true },
      model: 'Bill',
      action: 'init',
      cmdkey: 'SYSBillFieldCallBack',
      cmdtxt: 'Change',
    });
    // The order counts here: the bill's id and the event come before what
    // `Bill.NetVerGetBillCBParams` adds, which is the form's fields between two records about the
    // form.
    expect(pairs.map(([name]) => name)).toEqual([
      'ClientHostUrl',
      '__billid',
      '__billbackevent',
      '__billuiinfo',
      'a',
      '__uilayout',
    ]);
    expect(pairs[1]![1]).toBe(17);
  });

  it('runs a registered formula instead, but not on documents of the older interface', async () => {
    openBill([]);
    const formula = vi.fn();
    privateScript({ formulas: { HandleFieldFormul: formula } });
    // One call that may run, then three that must do nothing: an argument that is no literal, a
    // name that isn't registered, and text that is no call.
    for (const call of [
      'HandleFieldFormul("c_zk", 2)',
      'HandleFieldFormul(alert(1))',
      'Unknown()',
      'x = 1',
    ]) {
      Bill.doFieldCallBack(`client:${call}`);
    }
    expect(formula.mock.calls).toEqual([['c_zk', 2]]);
    expect(posted).not.toHaveBeenCalled();

    // Without the version "net" even a "client:" event goes to the server, and the address gets a
    // further parameter.
    openBill([], 'asp');
    await answered({}, 'client:HandleFieldFormul()');
    expect(posted.mock.lastCall![0]).toBe('http://erp/page.ashx?ord=1&__msgid=sysfieldcallback');
  });

  it('shows, hides and removes by place, and shares what it does not change', async () => {
    const form = openBill([
      {
        dbname: 'g1',
        fields: [{ dbname: 'a' }, { dbname: 'b', nshow: true, visible: true }, { dbname: 'c' }],
      },
      { dbname: 'g2', fields: [{ dbname: 'd' }] },
      { dbname: 'g3', fields: [{ dbname: 'rows', listview: { headers: [], rows: [] } }] },
    ]);
    const [b, rows] = [form[0]!.fields[1], form[2]!.fields[0]!];
    // Entries carry no names here, so each applies to what stands at its index in the old form: a
    // goes, b stays shown, c is hidden, g2 goes, g3 is hidden. Removing a must not shift the
    // entries for b and c.
    const groups = await answered({
      layouts: [
        { visible: true, fields: [{ deleted: true }, { nshow: true }, { nshow: false }] },
        { deleted: true, visible: false },
        { visible: false, fields: [{ nshow: true }] },
      ],
    });
    expect(names(groups)).toEqual(['b,c', 'rows']);
    expect(groups.map(({ visible }) => visible)).toEqual([true, false]);
    // The entry asks for what b already has, so the very same record must remain. The field with
    // the list does change, but its copy still holds the same `listview`.
    expect(groups[0]!.fields[0]).toBe(b);
    expect(groups[0]!.fields[1]).toMatchObject({ nshow: false, visible: false });
    expect(groups[1]!.fields[0]!.listview).toBe(rows.listview);
  });

  // Each row gives a title, the field, one new attribute and what must come of it. A value takes
  // the field's own `numbit` first, then the places of its kind: 1.2345 with 3 places is expected
  // as 1.234, not 1.235. Any other attribute takes the page's single place, so 2 becomes 2.0, but
  // a 0 or 1 stays a flag. Choices, ranges and kinds without known places keep what the server
  // wrote.
  it.each<[string, Field, [n: string, v: unknown], Partial<Field>]>([
    ['a value', {}, ['value', 'x'], { value: 'x', text: 'x', defvalue: 'x' }],
    ['a price', { uitype: 'moneybox', dbtype: 'storeprice' }, ['value', '1.2345'], { value: '1.2345' }],
    ['an amount', { uitype: 'moneybox' }, ['value', 12], { text: '12.00' }],
    [
      'a number with places of its own',
      { uitype: 'numberbox', numbit: 3 },
      ['value', '1.2345'],
      { value: '1.234' },
    ],
    ['a number without known places', { uitype: 'ratebitbox' }, ['value', '1.25'], { value: '1.25' }],
    ['decimals of a number', { uitype: 'moneybox' }, ['numbit', '2'], { numbit: '2.0' }],
    ['a flag of a number', { uitype: 'numberbox' }, ['notnull', 0], { notnull: 0 }],
    ['a choice', { uitype: 'radioboxs', dbtype: 'number' }, ['value', '2'], { value: '2' }],
    ['a range', { uitype: 'numberbox' }, ['value', '1-2'], { value: '1-2' }],
  ])('sets %s', async (_title, field, [n, v], result) => {
    openBill([{ fields: [{ dbname: 'f', ...field }] }]);
    // The entry has to name the field: attributes are skipped where its name differs from that of
    // the field at its place.
    const [group] = await answered(layout({ dbname: 'f', nshow: true, newattributes: [{ n, v }] }));
    expect(group!.fields[0]).toMatchObject({ ...result, visible: true });
  });

  it('leaves numbers alone on a page without decimal places', async () => {
    // A `numberbit` of 0 counts as none, which outweighs the two places for money: 5.5 stays a
    // number and doesn't become 5.50.
    openBill([{ fields: [{ dbname: 'f', uitype: 'moneybox' }] }], 'net', '合同', 0);
    const [group] = await answered(layout({ dbname: 'f', newattributes: [{ n: 'value', v: 5.5 }] }));
    expect(group!.fields[0]!.value).toBe(5.5);
  });

  it('finds updated fields by name, and takes new records only on some events', async () => {
    const newbill = {
      groups: [
        { fields: [{ dbname: 'x', defvalue: 9 }, { dbname: 'reworkGX', value: 1 }, { dbname: 'new' }] },
      ],
    };
    const updated = async (id: string, event?: string) => {
      openBill([{ fields: [{ dbname: 'a' }, { dbname: 'reworkGX' }, { dbname: 'b', unit: 'kg' }] }]);
      // The second entry stands at the place of reworkGX but may name b. Being marked as updated,
      // it must act on the field it names and leave the one at its place alone.
      const entries = layout({ id: 'a' }, { id, updated: true, nshow: false });
      const [group] = await answered({ ...entries, newbill }, event);
      return group!.fields.slice(1);
    };
    const [rework, hidden] = [
      { dbname: 'reworkGX' },
      { dbname: 'b', unit: 'kg', nshow: false, visible: false },
    ];
    expect(await updated('b')).toEqual([rework, hidden]);
    expect((await updated('reworkGX'))[0]).toEqual({ dbname: 'reworkGX', value: 1 });
    // This event takes the new record by place: b is third in its group, so the third new field
    // replaces it.
    expect(await updated('b', 'PdStocktakingTypeChangeEvent')).toEqual([rework, { dbname: 'new' }]);
    // Here the first new field replaces b. Its `defvalue` of 9 fills value and text, as it has no
    // value, and the unit comes from b.
    const chosen = { dbname: 'x', defvalue: 9, value: 9, text: 9, unit: 'kg' };
    expect(await updated('b', 'ChooseAuto')).toEqual([rework, chosen]);
  });

  it('lets hooks see, change or take over an answer', async () => {
    openBill([{ fields: [{ dbname: 'a' }] }]);
    const newbill = { groups: [{ fields: [{ dbname: 'b' }] }] };
    window.productChange = vi.fn((groups) => {
      // `updateBillGroup` has already written its 5 by now, yet the form still shows the old
      // field: that hook works on copies, and they are put in place after this call.
      expect(groups).toBe(window.newApp!.bill!.groups);
      expect(groups).toEqual([{ fields: [{ dbname: 'a' }] }]);
    });
    window.updateBillGroup = (groups, renewed) => {
      groups[0]!.fields[0]!.value = 5;
      groups.push(...renewed);
    };
    const [changed, added] = await answered({ newbill });
    expect([changed!.fields, added!.fields]).toEqual([[{ dbname: 'a', value: 5 }], [{ dbname: 'b' }]]);
    expect(window.productChange).toHaveBeenCalledOnce();

    window.radioChange = vi.fn();
    // The layout would delete a, but `radioChange` takes the whole answer over, so both groups
    // from the step before remain.
    expect(names(await answered(layout({ deleted: true })))).toEqual(['a', 'b']);
    expect(window.radioChange).toHaveBeenCalledOnce();

    window.checkIsUpdateGruops = vi.fn();
    const script =
      'var __js_v_vr1="stock";;ui.approveConfirm(__js_v_vr1, "需要审批", ["不再提醒", "知道了"]);';
    // The notice appears although a hook takes the answer over, because notices are shown first.
    // `radioChange` stays at its one earlier call, so `checkIsUpdateGruops` goes before it.
    await answered({ ...layout({ deleted: true }), scripttext: script });
    expect(document.querySelector('.msg-box')?.textContent).toContain('需要审批');
    expect(window.checkIsUpdateGruops).toHaveBeenCalledOnce();
    expect(window.radioChange).toHaveBeenCalledOnce();
  });

  it('takes each answer as it comes, but none after a newer one of the same event', async () => {
    openBill([{ fields: [{ dbname: 'a' }] }]);
    const answers: ((value: string) => void)[] = [];
    posted.mockImplementation(
      () =>
        new Promise((resolve) => {
          // Keeps each answer open until the test gives it, so that answers can arrive in another
          // order than their requests. An entry must exist as soon as `doFieldCallBack` returns.
          answers.push((v) => {
            const callback = layout({ dbname: 'a', newattributes: [{ n: 'value', v }] });
            resolve({ header: {}, body: { callback } } as never);
          });
        }),
    );
    Bill.doFieldCallBack('Change');
    Bill.doFieldCallBack('Change');
    // The second request is still open, but that doesn't hold back the first answer.
    answers[0]!('first');
    expect(await firstValue()).toBe('first');
    Bill.doFieldCallBack('Change');
    // A request that is refused takes nothing away from those before it.
    vi.spyOn(console, 'warn').mockReturnValue();
    // Applies to the next request alone and bypasses the implementation above, so that request
    // adds no entry to `answers`; index 2 remains the third request.
    posted.mockRejectedValueOnce('busy');
    Bill.doFieldCallBack('Change');
    answers[2]!('newer');
    // The second request's answer arrives after the third's was taken and is dropped, so the value
    // stays "newer".
    answers[1]!('older');
    expect(await firstValue()).toBe('newer');
  });

  it('asks again where a script would take back what was entered meanwhile', async () => {
    const [group] = openBill([{ fields: [{ dbname: 'a', value: 'old' }] }]);
    const taken: unknown[] = [];
    // With this hook set, the question no longer says "never" to asking again. The empty `layouts`
    // below is enough to route the answer here.
    window.radioChange = ({ body }) => void taken.push(body.callback!.newbill!.groups![0]!.fields[0]!.value);
    posted.mockImplementation(async (_url, envelope) => {
      const { a } = readEnvelope(envelope).values as { a: string };
      // Changes the form after its values were read, as typing during the request would. The first
      // answer therefore carries "old" and must not reach the hook; the second carries "typed".
      group!.fields[0]!.value = 'typed';
      const newbill = { groups: [{ fields: [{ dbname: 'a', value: a }] }] };
      return { header: {}, body: { callback: { layouts: [], newbill } } } as PageDocument;
    });
    Bill.doFieldCallBack('Change');
    await settled();
    expect(taken).toEqual(['typed']);
  });

  it('changes nothing when the request fails', async () => {
    const form = openBill([{ fields: [{ dbname: 'a' }] }]);
    vi.spyOn(console, 'warn').mockReturnValue();
    posted.mockRejectedValue('refused');
    Bill.doFieldCallBack('Change');
    await settled();
    // Not even an equal copy will do: the array of groups must be the one from before.
    expect(window.newApp!.bill!.groups).toBe(form);
  });
});

const boxes = () => document.querySelectorAll<HTMLElement>('.msg-mask');
const tap = (box: number, button: number) => boxes()[box]!.querySelectorAll('button')[button]!.click();

it('silences notices by kind, user and server', () => {
  openBill([]);
  ui.approveConfirm('stock', '1', ['不再提醒', '知道了']);
  ui.approveConfirm('price', '2', ['不再提醒', '知道了']);
  // The later box is closed first, so that the index of the other still holds. Its second button
  // merely closes it, while the first button of the stock box also silences that kind.
  tap(1, 1);
  tap(0, 0);
  expect(boxes()).toHaveLength(0);
  // The key joins the server's address, the user and the kind, so silencing stock leaves price
  // alone: of the two notices raised again, one appears.
  expect(host.store['http://erp/sysa63stock']).toBe('noNeedConfirm');
  ui.approveConfirm('stock', '1', ['不再提醒', '知道了']);
  ui.approveConfirm('price', '2', ['不再提醒', '知道了']);
  expect(boxes()).toHaveLength(1);
});
