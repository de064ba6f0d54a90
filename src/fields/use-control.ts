/** Joins a field's control with the component that draws it. */
import { getCurrentInstance, onBeforeUnmount, onMounted, reactive } from 'vue';
import { registerFieldCheck } from '@/document/field-checks';
import type { Field } from '@/shell/page-document';
import type { Emit, FieldControl, FieldPlace } from './field-control';

/** What pages pass to every field component. */
export interface FieldProps extends FieldPlace {
  datas: Field;
  /** The other fields of the same group. */
  pdatas?: Field[];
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
  emit: (event: never, ...args: unknown[]) => void,
): Control {
  const control = reactive(new Kind(props.datas, props, emit as Emit)) as Control;
  control.created();
  for (const name of control.hintNames()) {
    app.addMessageEvent<string>(name, (msg) => control.updateReturnMessage(msg));
  }

  const instance = getCurrentInstance()!;
  let leave: (() => void) | undefined;
  onMounted(() => {
    if (props.unchecked || !control.isChecked) return;
    leave = registerFieldCheck({
      element: instance.vnode.el as Element,
      level: props.level ?? 1,
      submitValidate: (isShowToast) => control.submitValidate(isShowToast),
    });
  });
  onBeforeUnmount(() => leave?.());
  return control;
}
