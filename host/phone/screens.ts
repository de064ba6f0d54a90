import { type Component, markRaw, ref, shallowReactive, shallowRef } from 'vue';

/** What the host itself shows over the pages: short notices, and screens that answer. */

interface Screen {
  key: number;
  component: Component;
  given: object;
  done(answer?: unknown): void;
  cancel(): void;
}

export const screens = shallowReactive<Screen[]>([]);

let count = 0;

/** Shows a screen until it is done; rejects with "cancel" when the user leaves it. */
export function ask<Answer = void>(component: Component, given: object = {}): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const key = ++count;
    const close = () => {
      const index = screens.findIndex((screen) => screen.key === key);
      if (index >= 0) screens.splice(index, 1);
    };
    screens.push({
      key,
      component: markRaw(component),
      given,
      done(answer) {
        close();
        resolve(answer as Answer);
      },
      cancel() {
        close();
        reject(new Error('cancel'));
      },
    });
  });
}

export const notice = ref('');
let fading: ReturnType<typeof setTimeout>;

/** Says for a moment what the phone does, or would do. */
export function tell(text: string): void {
  notice.value = text;
  clearTimeout(fading);
  fading = setTimeout(() => (notice.value = ''), 2600);
}

interface LogLine {
  time: string;
  text: string;
}

/** The host's log, the newest line first. */
export const logLines = shallowRef<LogLine[]>([]);

export function log(text: string): void {
  const time = new Date().toLocaleTimeString('zh-CN', { hour12: false });
  // A copy: a mere slice would keep the whole text in memory.
  const start = JSON.parse(JSON.stringify(text.slice(0, 5000))) as string;
  logLines.value = [{ time, text: start }, ...logLines.value.slice(0, 299)];
}
