/** For tests: a form without a screen, and controls on it whose events and toasts are recorded. */
import { reactive } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { DocumentHeader, Field } from '@/shell/page-document';
import type { Emit, FieldControl, FieldPlace } from './field-control';
import type { InputControl } from './input-control';
import { NumberInput } from './number-input';
import { enterPage } from './present-fields';

export type ControlKind<Control> = new (datas: Field, place: FieldPlace, emit: Emit) => Control;

export interface FakeForm {
  /** Sets a control up for a record. */
  show<Control extends FieldControl>(Kind: ControlKind<Control>, datas: Field, place?: FieldPlace): Control;
  /** What was emitted since the last look: event, and places after the record. */
  events(): unknown[][];
  /** The toasts since the last look. */
  toasts(): unknown[];
  /** The calls of the host's services since the last look: the action and its arguments. */
  asked(): unknown[][];
  /** Answers the latest call of a host's service. */
  answer(message: unknown): void;
}

const leaving: (() => void)[] = [];

export function openFakeForm(header: DocumentHeader = {}, page: PageRoot = {}): FakeForm {
  leaving.splice(0).forEach((leave) => leave());
  const qvml = { header, body: {} };
  const host = openFakePage({ qvml });
  installDocumentHelpers();
  document.dispatchEvent(new Event('plusready'));
  window.newApp = reactive({ qvml, ...page }) as PageRoot;
  const events: unknown[][] = [];
  const toasts: unknown[] = [];
  ui.toast = (msg) => void toasts.push(msg);
  const emit: Emit = (event, _record, ...places) =>
    void events.push([event, ...places.filter((place) => place !== undefined)]);
  return {
    show(Kind, datas, place = {}) {
      const control = reactive(new Kind(datas, place, emit)) as InstanceType<typeof Kind>;
      control.created();
      control.follow();
      leaving.push(enterPage(control));
      return control;
    },
    events: () => events.splice(0),
    toasts: () => toasts.splice(0),
    asked: host.asked,
    answer: (message) => host.answer(host.sent()[0], { message }),
  };
}

/** Focuses an input, types each text over the last one, and leaves it, not at once. */
export function edit(control: InputControl, ...texts: string[]): void {
  control.focus();
  for (const text of texts) control.typed = text;
  if (control instanceof NumberInput) control.currentTime = 0;
  control.format();
}
