/*
 * Taps a bottom button twice on fake timers, first when leaving a field has just cut its number
 * and again once the notice is gone, to show that the first tap saves nothing and the second one
 * does.
 */
import { expect, it, vi } from 'vitest';
import type { InputControl } from '@/fields/input-control';
import { leaveInput } from '@/fields/leave-input';
import { openFakePage } from '@/shell/fake-page';
import { savingBar, tapBottomButton } from './bottom-bar';
import { whenComplete } from './commands';

it.each(['保存', '去结算'])(
  '“%s” saves at the first tap after the notice that a number was cut',
  async (text) => {
    vi.useFakeTimers();
    openFakePage();
    window.hasClickBtnTools = false;
    const save = vi.fn();
    window.btmToolsBtnEvent = () => void whenComplete(save);
    const bar = savingBar(text);
    const tap = () => {
      document.dispatchEvent(new Event('pointerdown'));
      tapBottomButton(bar, bar.btns![0]!);
    };
    const input = { typed: '9', format: () => void (ui.showToast('不可高于上限:5'), (input.typed = '5')) };
    leaveInput(input as InputControl);
    tap();
    // He taps the notice away.
    await vi.advanceTimersByTimeAsync(600);
    document.dispatchEvent(new Event('pointerdown'));
    await vi.advanceTimersByTimeAsync(1400);
    expect(save).not.toHaveBeenCalled();
    // Only 600 + 1400 = 2000 ms have passed, less than `FRESH`, so this tap counts only because
    // the first one was held for `DOUBLE_TAP`.
    tap();
    // Outlasts `SETTLING`, the 1000 ms after which 去结算 goes on to the save.
    await vi.advanceTimersByTimeAsync(1500);
    expect(save).toHaveBeenCalledOnce();
    vi.useRealTimers();
  },
);
