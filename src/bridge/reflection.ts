/** The host's native classes and objects. */
import { host } from './globals';
import { implement } from './implementation';
import { callNative, reflectionService } from './native-classes';
import { isReflected, unwrap, wrap } from './reflected-values';
import type { Answer, Reflection } from './runtime';

export function createReflection(): Reflection {
  const { bridge, tools } = host();
  const views: Record<string, unknown> = {};
  let ownView: object | undefined;
  window._Server = reflectionService;

  const reflection = {
    importClass: bridge.importClass,
    import: bridge.importClass,
    invoke: bridge.invoke,
    implements: implement,

    newObject(name, args) {
      const list = args === undefined ? [] : Array.isArray(args) ? args : [args];
      return unwrap(callNative('__newObject', [name, list.map(wrap)])) ?? { type: name, value: args };
    },

    currentWebview() {
      ownView ??= (unwrap(callNative('currentWebview', [])) ?? {}) as object;
      return Object.assign(ownView, { requestFocus: () => true });
    },
    getWebviewById(id) {
      if (id === window.__HtMl_Id__) return reflection.currentWebview();
      return (views[id] ??= unwrap(callNative('getWebviewById', [id])));
    },

    getAttribute(target, name) {
      return isReflected(target) ? unwrap(callNative('__plusGetAttribute', [target.__UUID__, name])) : null;
    },
    setAttribute(target, name, value) {
      if (isReflected(target)) callNative('__plusSetAttribute', [target.__UUID__, name, [wrap(value)]]);
    },
    deleteObject(target) {
      if (isReflected(target)) callNative('__release', [target.__UUID__]);
    },
    autoCollection(target) {
      if (isReflected(target)) callNative('__autoCollection', [target.__UUID__]);
    },
    load(library) {
      callNative('__loadDylib', [library]);
    },

    requestPermissions(permissions, success, fail) {
      if (Array.isArray(permissions)) ask('requestPermissions', permissions, success, fail);
      else fail?.({ code: '-1', message: 'Request permission must be array type' } as never);
    },
    checkPermission(permission, success, fail) {
      if (Array.isArray(permission)) (fail as (() => void) | undefined)?.();
      else ask('checkPermission', permission, success, fail);
    },
  } as Reflection;
  if (tools.platform === tools.ANDROID) reflection.runtimeMainActivity = bridge.runtimeMainActivity;
  return reflection;
}

/** The user may have to answer first, so these don't hold the page. */
function ask(action: string, permission: unknown, success?: Answer, fail?: Answer): void {
  const id = host().bridge.callbackId(success, fail);
  host().bridge.exec(reflectionService, action, [id, permission], { cbid: id });
}
