/** The forms in which values pass between a page and native objects. */
import { host } from './globals';

/** Stands for a native object. */
export interface ReflectedObject {
  __TYPE__: 'JSBObject';
  __UUID__: unknown;
  className: unknown;
}

interface WrappedValue {
  type: unknown;
  value: unknown;
  className?: unknown;
}

export function isReflected(value: unknown): value is ReflectedObject {
  return isRecord(value) && (value as Partial<ReflectedObject>).__TYPE__ === 'JSBObject';
}

export function wrap(value: unknown): unknown {
  if (value === null || value === undefined) return { type: 'null', value };
  if (typeof value === 'function') return { type: 'block', value: blockId(value) };
  if (!isRecord(value)) return { type: typeof value, value };
  if (isReflected(value)) return { type: 'object', value: value.__UUID__ };
  if ('type' in value && 'value' in value) return { type: value.type, value: value.value };
  const { tools } = host();
  return tools.platform === tools.IOS ? { type: 'jsonObject', value } : value;
}

/** The value that a native answer stands for; a plain text stands for none. */
export function unwrap(answer: unknown): unknown {
  if (answer === null || answer === undefined) return null;
  const { type, value, className } = answer as WrappedValue;
  if (type === 'object')
    return { __TYPE__: 'JSBObject', __UUID__: value, className } satisfies ReflectedObject;
  if (type === 'struct') return { type, value };
  return Array.isArray(value) ? value.map(unwrap) : value;
}

/** A function travels as a callback id; the native side calls it with a list of values. */
function blockId(block: Function): string {
  return host().bridge.callbackId((args: unknown[]) => block(...args.map(unwrap)));
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
