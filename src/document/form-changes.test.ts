import { AxiosError } from 'axios';
import { expect, test, vi } from 'vitest';
import { completeChange, completeForm } from './form-changes';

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
