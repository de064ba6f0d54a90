/*
 * Checks that an edition and a `plusReady` set before the shell is installed both survive, and
 * that the version key follows the edition.
 */
import { expect, test, vi } from 'vitest';
import { openOlderPage } from './fake-older-page';
import { info, page } from './surface';

test('the shell keeps the edition that a page has settled before, and how it does that', () => {
  const plusReady = vi.fn();
  Object.assign(page, { appconfig: { appName: 'Cubrelapp' }, plusReady });
  openOlderPage();
  expect([page.appconfig!.appName, info.versionkey]).toEqual(['Cubrelapp', '3207.001']);
  expect(page.plusReady).toBe(plusReady);
});
