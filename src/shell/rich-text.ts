/**
 * An editor for formatted text, on Quill. The library is large: import this module where an editor is shown, and then.
 *
 * Texts come in and leave as markup. What the editor has no format for is dropped, so no script, handler or frame gets in.
 */
import 'quill/dist/quill.core.css';
import Quill, { Delta, Parchment, type Range } from 'quill/core.js';
import Blockquote from 'quill/formats/blockquote.js';
import { BackgroundStyle } from 'quill/formats/background.js';
import Bold from 'quill/formats/bold.js';
import { ColorStyle } from 'quill/formats/color.js';
import Header from 'quill/formats/header.js';
import Image from 'quill/formats/image.js';
import Indent from 'quill/formats/indent.js';
import Italic from 'quill/formats/italic.js';
import Link from 'quill/formats/link.js';
import List from 'quill/formats/list.js';
import Script from 'quill/formats/script.js';
import Strike from 'quill/formats/strike.js';
import Underline from 'quill/formats/underline.js';
import Table from 'quill/modules/table.js';
import { leadsElsewhere } from './addresses';
import { addMissingFunctions } from './missing-functions';

/** Pictures of other hosts stay in the text, but aren't fetched: those hosts would learn who reads it. */
class Picture extends Image {
  static create(address: string): Element {
    if (/^data:image\//i.test(address) || !leadsElsewhere(address)) return super.create(address);
    const node = super.create(undefined as never);
    node.setAttribute('data-address', address);
    return node;
  }

  static value(node: Element): string | null {
    return node.getAttribute('data-address') ?? super.value(node);
  }

  html(): string {
    return this.domNode.outerHTML.replace(' data-address=', ' src=');
  }
}

let isPrepared = false;

/** Formats as plain styles, which need no style sheet where the text is read. */
function prepareLibrary(): void {
  if (isPrepared) return;
  isPrepared = true;
  addMissingFunctions();
  const { Scope, StyleAttributor } = Parchment;
  // prettier-ignore
  const formats = [
    new StyleAttributor('align', 'text-align', { scope: Scope.BLOCK }),
    new StyleAttributor('font', 'font-family', { scope: Scope.INLINE }),
    new StyleAttributor('size', 'font-size', { scope: Scope.INLINE }),
    BackgroundStyle, ColorStyle, Bold, Italic, Underline, Strike, Script, Link, Picture,
    Header, Blockquote, List, Indent,
  ];
  for (const format of formats) Quill.register(format, true);
  Quill.register('modules/table', Table, true);
}

type SelectionHandler = (place: number, formats: Record<string, unknown>, hasFocus: boolean) => void;

export class RichText {
  private readonly quill: Quill;
  /** The text as it came, until someone changes it: what is only looked at stays as it was written. */
  private untouched: string | undefined = undefined;
  private tellSelection: (range: Range | null, before?: Range) => void = () => {};

  constructor(element: HTMLElement, placeholder = '') {
    prepareLibrary();
    this.quill = new Quill(element, { placeholder, modules: { table: true } });
    // The key leads to the next field, as everywhere. The library has several uses for it, also in lists and tables.
    delete this.quill.keyboard.bindings.Tab;
    this.quill.root.setAttribute('aria-label', placeholder);
    this.quill.on('text-change', () => (this.untouched = undefined));
  }

  /** Nothing while the editor doesn't have the focus. */
  get selection(): Range | null {
    return this.quill.getSelection();
  }

  get markup(): string {
    // Every space comes as one that doesn't break. Only those that would run together have to.
    return this.untouched ?? this.quill.getSemanticHTML().replace(/&nbsp;(?!&nbsp;)/g, ' ');
  }

  /** Formats the selected text, or what is typed next at the cursor. */
  format(name: string, value: unknown): void {
    const { selection, quill } = this;
    if (selection?.length) quill.formatText(selection.index, selection.length, name, value);
    else if (selection) quill.format(name, value, 'user');
    this.tellSelection(this.selection);
  }

  /** Inserts markup at a place, and gives the place behind it. A cursor there moves on. */
  insert(markup: string, place: number): number {
    const { quill, selection } = this;
    const start = Math.min(place, quill.getLength() - 1);
    const content = quill.clipboard.convert({ html: markup });
    quill.updateContents(new Delta().retain(start).concat(content), 'user');
    const end = start + content.length();
    // The library leaves the cursor in front of what came in.
    if (selection?.index === start) quill.setSelection(end, selection.length, 'user');
    return end;
  }

  replace(markup: string): void {
    this.quill.setContents(this.quill.clipboard.convert({ html: markup }));
    this.untouched = markup;
  }

  replaceText(text: string): void {
    this.quill.setText(text);
  }

  blur(): void {
    this.quill.blur();
  }

  onChange(handle: () => void): void {
    this.quill.on('text-change', handle);
  }

  /** Tells where the cursor is, or was when the focus went, and the formats there: at every move and formatting. */
  onSelect(handle: SelectionHandler): void {
    this.tellSelection = (range, before) => {
      const at = range ?? before;
      if (at) handle(at.index, this.quill.getFormat(at), Boolean(range));
    };
    this.quill.on('selection-change', (range, before) => this.tellSelection(range, before));
  }
}
