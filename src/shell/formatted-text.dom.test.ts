/*
 * Loads a second copy of the text module that has no cleaner yet, and compares what its elements
 * hold before and after the cleaner arrives.
 */
import { expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';

test('the first formatted text waits for the cleaner; a text that came since stays', async () => {
  openFakePage();
  // openFakePage has brought the cleaner to the module already loaded; the import after the reset
  // gives a copy without one.
  vi.resetModules();
  const { showText } = await import('./formatted-text');
  const [first, second] = [document.createElement('p'), document.createElement('p')];
  showText(first, '<b onclick="x()">a</b>');
  showText(second, '<b>b</b>');
  showText(second, '甲 & 乙');
  expect([first.innerHTML, second.textContent]).toEqual(['', '甲 & 乙']);
  await vi.waitFor(() => expect(first.innerHTML).toBe('<b>a</b>'));
  expect(second.textContent).toBe('甲 & 乙');
});
