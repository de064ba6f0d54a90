/** For unit tests: the timers of a page end with the tests that opened it, as they do with its web view. */
import { afterAll } from 'vitest';

const started: number[] = [];

const noted = <Start extends typeof setTimeout | typeof setInterval>(start: Start): Start =>
  new Proxy(start, {
    apply(_, page, call) {
      const timer = Reflect.apply(start, page, call);
      started.push(timer);
      return timer;
    },
  });

globalThis.setTimeout = noted(setTimeout);
globalThis.setInterval = noted(setInterval);
afterAll(() => started.forEach((timer) => clearTimeout(timer)));
