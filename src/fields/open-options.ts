/**
 * The list of options that is open. It lies beside the form and not in its field: when an answer of the server puts a new
 * component in the field's place, the list stays as it is, and goes on with the new one.
 */
import { type App, createApp, nextTick, shallowRef } from 'vue';
import { isInHiddenGroup } from '@/document/field-checks';
import OptionSheet from './OptionSheet.vue';
import { findLater } from './present-fields';
import type { SelectControl } from './select-control';

/** Whose options they are. */
const owner = shallowRef<SelectControl>();
let findOwner: () => SelectControl | undefined;
let sheet: App | undefined;

export function openOptions(control: SelectControl): void {
  findOwner = findLater(control);
  if (owner.value === control) return;
  owner.value = control;
  sheet?.unmount();
  sheet = createApp(OptionSheet, { owner });
  // What it draws lies over the page, wherever it stands itself.
  sheet.mount(document.createElement('div'));
}

const offerOf = ({ offered }: SelectControl) => JSON.stringify(offered.map(({ n, v }) => [n, String(v)]));

/** The component of a field leaves the form. Its list closes unless the field is there again, with the same options. */
export async function leaveOptions(control: SelectControl): Promise<void> {
  if (!control.showOptions) return;
  await nextTick();
  const next = findOwner();
  const isOffered = next?.opens && !next.hidden && !isInHiddenGroup({ element: next.element! });
  if (isOffered && offerOf(next) === offerOf(control)) {
    owner.value = next;
    next.showOptions = true;
  }
  control.showOptions = false;
}
