/** Joins a field's control with the component that draws it. */
import { getCurrentInstance, onBeforeUnmount, onMounted, reactive } from 'vue';
import { registerFieldCheck } from '@/document/field-checks';
import type { Field } from '@/shell/page-document';
import type { Emit, FieldControl, FieldPlace } from './field-control';
import { enterPage } from './present-fields';

/** What pages pass to every field component. */
export interface FieldProps extends FieldPlace {
  datas: Field;
  /** 2 inside a composite field. */
  level?: 1 | 2;
  /** The list around the field checks it before a save, drawn or not. */
  unchecked?: boolean;
}

/**
 * Creates the control of a component: reactive, set up for its record, listening for hint messages, and asked
 * before a save while it is on the page. Pages give a component the record as its key, so a replaced record
 * gets a component of its own.
 */
export function useControl<Control extends FieldControl>(
  Kind: new (datas: Field, place: FieldPlace, emit: Emit) => Control,
  props: FieldProps,
  emit: (event: never, ...args: unknown[]) => void = () => {},
): Control {
  const control = reactive(new Kind(props.datas, props, emit as Emit)) as Control;
  const { msg } = control;
  control.created();
  // Set-up may write the value in another way: a hint that came before still concerns it.
  if (msg) control.msg = msg;
  control.follow();

  const instance = getCurrentInstance()!;
  const leave = [enterPage(control), listenForHints(control)];
  onMounted(() => {
    const element = instance.vnode.el as Element;
    control.element = element;
    if (props.unchecked || !control.isChecked) return;
    const level = props.level ?? 1;
    const submitValidate = (isShowToast: boolean) => control.submitValidate(isShowToast);
    leave.push(registerFieldCheck({ element, level, submitValidate }));
  });
  onBeforeUnmount(() => leave.forEach((stop) => stop()));
  return control;
}

/** The field that shows the hints of a window message now. */
const hinted = new Map<string, FieldControl>();

/** A handler that lives as long as the page, and so must not hold a component. */
const showHint = (name: string) => (msg: string) => hinted.get(name)?.updateReturnMessage(msg);

/** A message stays with its first handler, while components come and go as a long list is scrolled. */
function listenForHints(control: FieldControl): () => void {
  const names = control.hintNames();
  for (const name of names) {
    hinted.set(name, control);
    app.addMessageEvent<string>(name, showHint(name));
  }
  return () => {
    for (const name of names) if (hinted.get(name) === control) hinted.delete(name);
  };
}
