/** Makes the component of a field out of its control, which holds the rules, and its view, which draws it. */
import {
  defineComponent,
  getCurrentInstance,
  h,
  inject,
  markRaw,
  onBeforeUnmount,
  onMounted,
  provide,
  reactive,
} from 'vue';
import { registerFieldCheck } from '@/document/field-checks';
import type { Field } from '@/shell/page-document';
import { PlaceNow } from './card-row';
import type { Emit, FieldControl, FieldPlace } from './field-control';
import { enterPage, findPresent } from './present-fields';

/** What pages pass to every field component. */
export interface FieldProps extends FieldPlace {
  datas: Field;
}

type ControlKind<Control extends FieldControl = FieldControl> = new (
  datas: Field,
  place: FieldPlace,
  emit: Emit,
) => Control;

/** A view has one property, the control. */
type View = abstract new (...args: never[]) => { $props: { control?: FieldControl } };
type ControlOf<Drawn extends View> = NonNullable<InstanceType<Drawn>['$props']['control']>;

/** A single field may have rules of its own: `special` gives the control that holds them, or nothing. */
export function field<Drawn extends View>(
  Kind: ControlKind<ControlOf<Drawn>>,
  view: Drawn,
  special?: (datas: Field) => ControlKind<ControlOf<Drawn>> | undefined,
) {
  const controlFor = (datas: Field) => special?.(datas) ?? Kind;
  const component = defineComponent<FieldProps>({
    props: ['datas', 'index', 'rowindex', 'position', 'pdatas'] as never,
    // The page's handlers are for the control, not for what the view is made of.
    inheritAttrs: false,
    setup(props, { emit }) {
      const control = useControl(controlFor(props.datas), props, emit as Emit);
      return () => h(view as never, { control });
    },
  });
  return Object.assign(component, { controlFor });
}

/** Whether a field that isn't drawn may be saved, by the rules of the component that would show it. */
export function isValid(component: unknown, datas: Field, place: FieldPlace): boolean {
  const { controlFor } = (component ?? {}) as { controlFor?: (datas: Field) => ControlKind | undefined };
  const Kind = controlFor?.(datas);
  if (!Kind) return true;
  const control = new Kind(datas, place, () => {});
  control.created();
  return !control.isChecked || !control.problem();
}

/** Fields inside a composite field are one level below it. */
const LEVEL = Symbol('level');

/**
 * Creates the control of a component: reactive, set up for its record, listening for hint messages, and asked
 * before a save while it is on the page. Pages give a component the record as its key, so a replaced record
 * gets a component of its own.
 */
function useControl<Control extends FieldControl>(
  Kind: ControlKind<Control>,
  props: FieldProps,
  emit: Emit,
): Control {
  const place = new PlaceNow(props.datas, props);
  /** What was entered for a row goes with it. */
  const tell: Emit = (...told) => void (place.isGone || emit(...told));
  const control = reactive(new Kind(props.datas, place, tell)) as Control;
  control.created();
  control.follow();

  const level = inject(LEVEL, 1);
  provide(LEVEL, level + 1);
  const instance = getCurrentInstance()!;
  const leave = [enterPage(control)];
  listenForHints(control);
  onMounted(() => {
    control.component = markRaw(instance);
    if (!control.isChecked) return;
    const check = {
      get element() {
        return control.element!;
      },
      level,
      submitValidate(isFirst: boolean) {
        const isAccepted = control.submitValidate(isFirst);
        // The field that the toast names comes into view.
        if (!isAccepted && isFirst) control.element!.scrollIntoView({ block: 'center' });
        return isAccepted;
      },
    };
    leave.push(registerFieldCheck(check));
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
