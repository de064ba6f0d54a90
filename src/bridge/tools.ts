/** The helpers that the services share. */
import type { Tools } from './runtime';

export function createTools(): Tools {
  let made = 0;
  const debug = window.__nativeparamer__?.debug === true;
  return {
    UNKNOWN: -1,
    IOS: 0,
    ANDROID: 1,
    platform: window._____platform_____ ?? -1,
    debug,
    isDebug: () => debug,
    UUID: (prefix) => `${prefix}${made++}${Date.now()}`,
    extend: Object.assign,
    typeName,
    isDate: (value): value is Date => typeName(value) === 'Date',
    isArray: (value): value is unknown[] => typeName(value) === 'Array',
    isNumber: (value) => typeName(value) === 'Number',
    stringify: (value) => JSON.stringify(value),
    getElementOffsetXInWebview: (element) => offset(element, 'offsetLeft'),
    getElementOffsetYInWebview: (element) => offset(element, 'offsetTop'),
    execJSfile,
    copyObjProp2Obj(target, source, except = []) {
      const copy = { ...source };
      for (const name of except) Reflect.deleteProperty(copy, name);
      Object.assign(target, copy);
    },
    clone,
  };
}

function typeName(value: unknown): string {
  return Object.prototype.toString.call(value).slice('[object '.length, -1);
}

function offset(element: HTMLElement, side: 'offsetLeft' | 'offsetTop'): number {
  let sum = 0;
  for (let at: Element | null = element; at instanceof HTMLElement; at = at.offsetParent) sum += at[side];
  return sum;
}

function execJSfile(url: string): void {
  const parent = document.head ?? document.body;
  if (!parent) {
    setTimeout(execJSfile, 100, url);
    return;
  }
  const script = document.createElement('script');
  script.src = url;
  parent.insertBefore(script, parent.firstChild);
}

function clone<T>(value: T): T;
function clone(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(clone);
  if (typeName(value) !== 'Object') return value;
  const copy: Record<string, unknown> = {};
  for (const [name, member] of Object.entries(value as object)) copy[name] = clone(member);
  return copy;
}
