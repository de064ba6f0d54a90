/*
 * Checks that a second click right after the first opens nothing while the new page lies on top,
 * and that a click opens one again once that page is gone.
 */
import { expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';
import { openSubPage } from './open-page';

test('a double tap opens one page', () => {
  const { host, answers } = openFakePage();
  const create = vi.spyOn(host.webview, 'create');
  const views = [{ uuid: 'page-1', id: 'h_page', extras: {} }];
  answers.enumWindow = () => JSON.stringify(views);
  answers.isVisible = true;
  const button = document.createElement('button');
  button.addEventListener('click', () => {
    const view = openSubPage('view/x', {});
    // The guard needs a visible page above as well as a recent opening, so the faked list must
    // grow here.
    if (view) views.push({ uuid: view.__uuid__, id: 'sub_1', extras: {} });
  });
  button.click();
  button.click();
  expect(create).toHaveBeenCalledOnce();
  // The user has come back at once.
  views.pop();
  button.click();
  expect(create).toHaveBeenCalledTimes(2);
});
