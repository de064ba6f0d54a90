import { AxiosError } from 'axios';
import { expect, test, vi } from 'vitest';
import { DECLINED } from '@/shell/consent';
import {
  completeChange,
  completeChanges,
  completeForm,
  completeSoon,
  forgetChange,
  isIncomplete,
} from './form-changes';

test('what is changed once more while the form waits is waited for, too', async () => {
  let answers = 0;
  const ask = () => new Promise<void>((resolve) => setTimeout(resolve, 5)).then(() => void answers++);
  void completeChange('scan', ask);
  const isComplete = completeForm();
  queueMicrotask(() => void completeChange('scan', ask));
  expect([await isComplete, answers]).toEqual([true, 2]);

  // So is what got lost, and is done once more while the form asks for it again.
  vi.spyOn(console, 'warn').mockReturnValue();
  await completeChange('scan', vi.fn(ask).mockRejectedValueOnce(new AxiosError('no network')));
  const isCompleteAgain = completeForm();
  setTimeout(() => void completeChange('scan', ask), 2);
  expect([await isCompleteAgain, answers]).toEqual([true, 4]);
});

test('while the server asks back, the form waits for the user', async () => {
  const ask = vi.fn().mockRejectedValueOnce(new AxiosError('no network')).mockResolvedValue('asked back');
  vi.spyOn(console, 'warn').mockReturnValue();
  await completeChange('TypeChange', ask);
  expect([await completeForm(), await completeForm()]).toEqual([false, true]);
  expect(ask).toHaveBeenCalledTimes(2);
  // Who refuses isn't asked once more.
  ask.mockRejectedValue(DECLINED);
  void completeChange('TypeChange', ask);
  expect([await completeForm(), await completeForm()]).toEqual([false, true]);
  expect(ask).toHaveBeenCalledTimes(3);
});

test('a request that is lost keeps the form back; an answer that the form cannot take does not', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const ask = vi.fn().mockRejectedValue(new TypeError('a fault in a hook'));
  await completeChange('BzChange', ask);
  expect(await completeForm()).toBe(true);
  ask.mockRejectedValue(new AxiosError('no network'));
  expect(await completeForm()).toBe(false);
  ask.mockResolvedValue(undefined);
  expect(await completeForm()).toBe(true);
  expect(ask).toHaveBeenCalledTimes(4);
});

test('what the server asks while the form waits for something else keeps it back, too', async () => {
  let bring!: () => void;
  void completeChange('RateChange', () => new Promise<void>((done) => (bring = done)));
  const deletion = completeChange('deletion', async () => 'asked back');
  const saved = completeForm();
  await deletion;
  bring();
  expect(await saved).toBe(false);
  expect(await completeForm()).toBe(true);
});

test('two who wait for the same lost change ask for it once, and give up together', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const ask = vi.fn().mockRejectedValue(new AxiosError('no network'));
  await completeChange('RateChange', ask);
  expect(await Promise.all([completeChanges(), completeChanges()])).toEqual([false, false]);
  expect(ask).toHaveBeenCalledTimes(2);
  ask.mockResolvedValue(undefined);
  expect(await completeChanges()).toBe(true);
});

test('what is changed in the moment in which all else has come is waited for', async () => {
  let answer!: () => void;
  const asked = new Promise<void>((done) => (answer = done));
  void completeChange('SupplierChange', () => asked);
  const others = completeChanges();
  const save = asked.then(async () => {
    await undefined;
    void completeChange('RateChange', () => new Promise((done) => void setTimeout(done)));
    await completeChanges();
    return isIncomplete('RateChange');
  });
  answer();
  expect([await save, await others]).toEqual([false, true]);
});

test('what the server has refused meanwhile isn’t asked for later on', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const ask = vi.fn().mockRejectedValueOnce(new AxiosError('no network')).mockRejectedValue('refused');
  const isAnswered = completeSoon('OrderChange', ask);
  await vi.advanceTimersByTimeAsync(1000);
  await completeChanges();
  await vi.advanceTimersByTimeAsync(3000);
  expect([await isAnswered, ask.mock.calls.length]).toEqual([false, 2]);
  vi.useRealTimers();
  forgetChange('OrderChange');
});
