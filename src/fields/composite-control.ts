/** Composite fields: a few fields, or markup of the server, in one place of the form. */
import { isEmpty } from '@/document/values';
import type { Field } from '@/shell/page-document';
import { isCustomer } from './composite-looks';
import { FieldControl, isBlank } from './field-control';
import { escaped } from './file-markup';
import HtmlField from './HtmlField.vue';
import { hasValue } from './options';
import { field } from './field';

export interface CompositeField extends Field {
  /** The form shows all its fields, not only the usual ones. */
  showsAll?: boolean;
}

const unseen = ['setmoreku', 'space'];

/** Their markup holds the names of the fields whose values it shows. */
const withValues = ['CateidHtml', 'jtimebar'];

export class HtmlControl extends FieldControl<CompositeField> {
  readonlyDisplays = ['readonly', 'disedit'];

  get name(): string {
    return this.datas.dbname || this.datas.id || '';
  }

  takeDefaults(): void {
    const { datas } = this;
    if (withValues.includes(this.name)) fillMarkup(datas);
    if (this.name === 'yhdiv') for (const child of datas.children ?? []) child.title = '';
  }

  get hidden(): boolean {
    return super.hidden || unseen.includes(this.name);
  }

  get suffix(): string {
    return '';
  }

  get remark(): string {
    return '';
  }

  /** What shows no customer of the form leaves the check to the fields inside. */
  get isMissing(): boolean {
    return isCustomer(this.datas) && (isBlank(this.datas.text) || this.datas.value === '');
  }
}

/** What a field adds to the markup: its value, or nothing where that is none of its options. */
function shownValue({ source, value, defvalue }: Field): string {
  const shown = isEmpty(value) ? (defvalue ?? '') : value;
  const isKnown = !source || (source.options ?? []).some((option) => hasValue(option, shown));
  return isKnown ? String(shown) : '';
}

function fillMarkup(datas: Field): void {
  for (const child of datas.children ?? []) {
    if (child.dbname) {
      datas.formathtml = datas.formathtml?.replace(`@${child.dbname}`, () => escaped(shownValue(child)));
    }
  }
}

export default field(HtmlControl, HtmlField);
