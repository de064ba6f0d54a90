import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';

const bolt = '2006800000019';

/**
 * What happens while the cursor stands in the quantity: keys, "+" for a piece that is scanned, "<" for a deleted digit,
 * and "." for waiting until the server has answered. What the line has in the end.
 */
const entries = [
  ['20+', 21],
  ['+3.7', 37],
  ['3+.0', 30],
  ['+30', 30],
  ['9+.<', 1],
  ['+5<', 2],
  ['++', 4],
] as const;

const forms = {
  'a stock-in': 'sysn/view/store/kuin/DirectKuin.ashx',
  'a stock-in by scans': 'sysn/view/store/kuin/add.ashx',
};

for (const [name, open] of Object.entries(forms)) {
  flow(`in ${name}, pieces are scanned while their quantity is typed`, async ({ phone }) => {
    const { keyboard } = phone.window;
    const pending = phone.page.locator('.read-code.is-on-way');
    await phone.start({ open, vendor: 'alps' });
    await phone.scannerIsReady();
    if (open.includes('Direct')) await phone.scanByCamera('CK2');
    let goOn = await phone.hold(bolt);
    /** Has the server answer what it has been asked so far. */
    const answered = async () => {
      goOn(0);
      await pending.waitFor({ state: 'detached' });
      goOn = await phone.hold(bolt);
    };
    await phone.scan(bolt);
    await pending.waitFor();
    await answered();
    const quantity = phone.card('内六角圆柱头螺栓').getByLabel('数量', { exact: true });
    await quantity.waitFor();

    const enter = async (steps: string) => {
      await quantity.click();
      for (const step of steps) {
        if (step === '.') await answered();
        else if (step === '<') await keyboard.press('Backspace');
        else if (step !== '+') await keyboard.type(step);
        else {
          await phone.scan(bolt);
          await pending.waitFor();
        }
      }
    };
    for (const [steps, count] of entries) {
      await enter(steps);
      await quantity.blur();
      await answered();
      expect([steps, Number(await quantity.inputValue())]).toEqual([steps, count]);
    }

    await enter('2+.');
    expect(await quantity.inputValue()).toBe('3');
    // Another number takes the place of what was counted, though it begins with that.
    await quantity.fill('35');
    await enter('+');
    await phone.tap('确认入库');
    goOn();
    await phone.isTold('入库成功');
    expect(readList(phone.saved.kuinlist as string).map(({ num1 }) => Number(num1))).toEqual([36]);
  });
}
