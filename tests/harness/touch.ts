import type { CDPSession } from 'playwright-core';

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
