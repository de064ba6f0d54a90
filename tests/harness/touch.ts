import type { CDPSession, Page } from 'playwright-core';

export interface Point {
  x: number;
  y: number;
}

/** Puts a finger down, pushes it some way, and lets go when it has come to rest. */
export async function push(session: Pick<CDPSession, 'send'>, from: Point, way: Point): Promise<void> {
  const start = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', part: number, seconds: number) => {
    const point = { x: from.x + way.x * part, y: from.y + way.y * part };
    const touchPoints = type === 'touchEnd' ? [] : [point];
    return session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: start + seconds });
  };
  await touch('touchStart', 0, 0);
  for (let step = 1; step <= 20; step++) await touch('touchMove', step / 20, step / 100);
  await touch('touchMove', 1, 0.4);
  await touch('touchEnd', 1, 0.5);
}

type Watched = Window & { isTapTaken?: boolean };

/** Notes of each tap whether a notice has taken it. Runs in every page, and so stands alone. */
export function watchTaps(): void {
  window.addEventListener(
    'click',
    ({ target }) => {
      (window.top as Watched).isTapTaken = Boolean((target as Element).closest('.toast-box'));
    },
    true,
  );
}

/** Taps, and again where a notice has come up under the finger and taken the tap. */
export async function tapThrough(phone: Pick<Page, 'evaluate'>, tap: () => Promise<unknown>): Promise<void> {
  do await tap();
  while (await phone.evaluate(() => (window as Watched).isTapTaken));
}
