/** The two-level choice: an entry and, where it has some, one of the entries below it. */
import { isEmpty } from '@/document/values';
import type { Field, FieldSource } from '@/shell/page-document';
import { FieldControl } from './field-control';

export interface ChoiceNode {
  text: string;
  value: string | number;
  nodes?: ChoiceNode[] | null;
}

/**
 * The tree may come under either name. If both are there, tree wins, even when it has no nodes.
 */
interface TreeSource extends FieldSource {
  tree?: { nodes?: ChoiceNode[] | null };
  trees?: { nodes?: ChoiceNode[] | null };
}

interface TreeField extends Field {
  source?: TreeSource;
}

/** Servers write a stored choice as two names with an arrow between them. */
const withoutArrow = (value: Field['value']) => String(value).replace('->', ',');

export class TreeControl extends FieldControl<TreeField> {
  /** The places of the highlighted entries. */
  lvI1 = 0;
  /**
   * Counts within children, so it means something only together with lvI1.
   */
  lvI2 = 0;
  show = false;

  get treedata(): ChoiceNode[] {
    const { tree, trees } = this.datas.source ?? {};
    return (tree ?? trees)?.nodes ?? [];
  }

  /** The entries below the highlighted one. */
  get children(): ChoiceNode[] {
    return this.treedata[this.lvI1]?.nodes ?? [];
  }

  takeDefaults(): void {
    const { datas } = this;
    const { value, defvalue } = datas;
    datas.text ??= '';
    // Comes before the custom branch, so '0,0' is kept there too and no default replaces it.
    if (value === '0,0') return;
    if (window.isCustomField(datas.dbname)) {
      if (this.hasOwnDefault && !isEmpty(defvalue)) datas.value = defvalue;
      datas.text = datas.value ?? '';
      // Both places are still 0 during set-up, so this picks the first entry and its first child.
      if (isEmpty(datas.value)) this.confirm();
      return;
    }
    const stored = isEmpty(value) ? defvalue : value;
    // A text that is already there means the value needs no splitting: '1,12' with '华东,杭州' stays
    // as it is.
    if (isEmpty(stored) || datas.text !== '') return;
    datas.text = stored;
    datas.value = withoutArrow(stored);
  }

  changeLayer(isOpen: boolean): void {
    // Only opening is refused for a readonly field; closing still works.
    if (isOpen && this.readonly) return;
    if (isOpen) this.lvI1 = this.lvI2 = 0;
    this.show = isOpen;
  }

  select(_node: ChoiceNode, index: number, level: 1 | 2): void {
    // The old second place belonged to another entry's children and could point past the end of
    // the new ones.
    if (level === 1) [this.lvI1, this.lvI2] = [index, 0];
    else this.lvI2 = index;
  }

  confirm(): void {
    // An entry without children gives undefined at the second level, which is dropped: 海外 alone
    // becomes '3', 华东 with 杭州 '1,12'.
    const chosen = [this.treedata[this.lvI1], this.children[this.lvI2]].filter((node) => node !== undefined);
    this.show = false;
    // With no entries at all the sheet closes and the record keeps what it had.
    if (!chosen.length) return;
    this.datas.text = chosen.map(({ text }) => text).join(',');
    this.datas.value = chosen.map(({ value }) => value).join(',');
  }
}
