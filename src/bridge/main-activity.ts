/** The Android application's main activity: its package name and its broadcast receivers. */
import { host } from './globals';
import { callNative } from './native-classes';
import type { MainActivity } from './runtime';

const show = (message: string) => window.alert(message);

export function runtimeMainActivity(): MainActivity {
  const { bridge } = host();
  const resultId = bridge.callbackId(([request, result, data]: unknown[]) =>
    activity.onActivityResult?.(request, result, data),
  );
  const noticeId = bridge.callbackId(show, show);

  const record: unknown = JSON.parse(String(callNative('getContext', [resultId], noticeId)));
  if (typeof record !== 'object' || !record) throw new Error('The host has no main activity');

  const activity: MainActivity = Object.assign(record as { ID: unknown }, {
    getPackageName: () => callNative('getContext', ['getPackageName', activity.ID]),
    registerReceiver(receiver: object, filter: object) {
      callNative('getContext', ['registerReceiver', filter, receiver]);
    },
  });
  return activity;
}
