/** Choices to which the server still has to agree. One that the user takes back gives way to what was there before. */
import { formerValue, type Held, valuesOf } from '@/fields/former-values';
import type { Field } from '@/shell/page-document';

type Fields = Map<string, Field>;

export class OpenChoices {
  /** What the server has agreed to, by the names of the fields that hold something else. */
  private agreed = new Map<string, Held>();
  /** What went out with the last question. */
  private asked = new Map<string, Held>();

  /** Gives the fields of the form, by names that they keep when a script copies them. */
  constructor(private readonly fields: () => Fields) {}

  /** Something was chosen. Gives the names of the fields that it has changed. */
  add(isChanged: (field: Field, name: string) => boolean): string[] {
    const changed = [...this.fields()].filter(([name, field]) => isChanged(field, name));
    for (const [name, field] of changed) {
      const before = formerValue(field);
      // The choice before may be open, too.
      if (before && !this.agreed.has(name)) this.agreed.set(name, before);
    }
    return changed.map(([name]) => name);
  }

  post(names: string[]): void {
    const fields = this.fields();
    this.asked = new Map(names.map((name) => [name, valuesOf(fields.get(name) ?? {})]));
  }

  /** Takes an answer. With it, the server agrees to what was posted, unless that "goes on"; what was chosen since stays open. */
  settle(take: () => void | 'goes on'): void {
    const fields = this.fields();
    const newer = [...this.asked].filter(([name]) => !this.isPosted(name, fields));
    if (take() === 'goes on') return;
    for (const name of this.asked.keys()) this.agreed.delete(name);
    for (const [name, asked] of newer) this.agreed.set(name, asked);
  }

  /** The user refuses what was posted. Gives the fields that change. */
  takeBack(): Field[] {
    const fields = this.fields();
    return [...this.asked.keys()].flatMap((name) => {
      const [field, before] = [fields.get(name), this.agreed.get(name)];
      if (!field || !before || !this.isPosted(name, fields)) return [];
      this.agreed.delete(name);
      return Object.assign(field, before);
    });
  }

  private isPosted(name: string, fields: Fields): boolean {
    return fields.get(name)?.value === this.asked.get(name)?.value;
  }
}
