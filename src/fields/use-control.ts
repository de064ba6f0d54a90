/** Joins a field's control with the component that draws it. */
import { getCurrentInstance, onBeforeUnmount, onMounted, reactive } from 'vue';
import { registerFieldCheck } from '@/document/field-checks';
import type { Field } from '@/shell/page-document';
import type { Emit, FieldControl, FieldPlace } from './field-control';
import { enterPage, findPresent } from './present-fields';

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
  const leave = [enterPage(control)];
  listenForHints(control);
  onMounted(() => {
    const element = instance.vnode.el as Element;
    control.element = element;
    if (props.unchecked || !control.isChecked) return;
    const level = props.level ?? 1;
    const submitValidate = (isFirst: boolean) => {
      const isAccepted = control.submitValidate(isFirst);
      // The field that the toast names comes into view.
      if (!isAccepted && isFirst) element.scrollIntoView({ block: 'center' });
      return isAccepted;
    };
    leave.push(registerFieldCheck({ element, level, submitValidate }));
  });
  onBeforeUnmount(() => leave.forEach((stop) => stop()));
  return control;
}

/** Handlers live as long as the page, while components come and go, and the rows that they stand in move. */
const showHint = (name: string) => (msg: string) =>
  findPresent((field) => field.hintNames().includes(name))?.updateReturnMessage(msg);

function listenForHints(control: FieldControl): void {
  for (const name of control.hintNames()) app.addMessageEvent<string>(name, showHint(name));
}
