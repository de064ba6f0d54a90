/**
 * A scanned product may have been ordered on several lines. The user ticks those that it has come for, on a sheet over
 * the form or the camera, and says how much of each has arrived.
 */
import { markRaw, reactive } from 'vue';
import { withoutNoise } from '@/document/numbers';
import { form } from '@/editor/editor-script';
import { ScanQuantity } from '@/editor/scan-quantity';
import { postForDocument } from '@/editor/scan-posts';
import { formHeader } from '@/fields/form';
import { late } from '@/fields/late';
import type { Value } from '@/fields/number-input';
import { runScript } from '@/frame/reply-steps';
import { windowDocument } from '@/shell/surface';

const ChoiceLines = late(() => import('./ChoiceLines.vue'));

/** An open line of an order. What else it holds goes back to the server as it came. */
export interface OrderedLine extends Partial<Record<string, string | number>> {
  orderDetailId?: string | number;
  /** The titles of the order and of the product. */
  Cgtitle?: string;
  ptitle?: string;
  Num?: string | number;
  UnitName?: string;
}

/** Something arrives of each line: nothing gives way to the quantity that the server has proposed. */
export class ArrivedQuantity extends ScanQuantity {
  step(by: 1 | -1): void {
    if (withoutNoise(Number(this.taken) + by) > 0) super.step(by);
  }

  protected refuse(): void {
    this.accept(this.scanned);
  }

  finished(value: Value): Value {
    const isMissing = Number(formHeader().numberbit) && !(Number(value) > 0);
    return super.finished(isMissing ? this.scanned : value);
  }
}

/** Runs a post when its turn has come. */
type Send = (post: () => Promise<void>) => Promise<void>;

interface ChoiceLine {
  line: OrderedLine;
  quantity: ArrivedQuantity;
  isTicked: boolean;
}

/** The sheet of the page that the script runs on. */
const sheet = () => (window.scanOverlay ?? form()).sheet;

export class LineChoice {
  lines: ChoiceLine[] = [];

  /** Asks about other lines than before. */
  ask(lines: OrderedLine[]): void {
    this.lines = lines.map((line) => ({
      line,
      quantity: new ArrivedQuantity(line.Num, () => this.count()),
      isTicked: false,
    }));
    this.open();
  }

  private open(): void {
    const rows = { view: markRaw(ChoiceLines), given: { choice: this } };
    Object.assign(sheet(), { isOpen: true, rows });
    this.count();
  }

  close(): void {
    sheet().isOpen = false;
  }

  tick(line: ChoiceLine): void {
    line.isTicked = !line.isTicked;
    this.count();
  }

  tickAll(isTicked: boolean): void {
    for (const line of this.lines) line.isTicked = isTicked;
    this.count();
  }

  private count(): void {
    const { lines, ticked } = this;
    const sum = ticked.reduce((sum, { quantity }) => sum + (Number(quantity.taken) || 0), 0);
    Object.assign(sheet(), { isAllTicked: ticked.length === lines.length, count: withoutNoise(sum) });
  }

  private get ticked(): ChoiceLine[] {
    return this.lines.filter(({ isTicked }) => isTicked);
  }

  /**
   * Posts the ticked lines. The sheet goes at once, and comes again as it was when they didn't get through, unless
   * another question has come meanwhile. `taken` hears of the lines before the answer's script runs.
   */
  async confirm(url: string, send: Send, taken?: (lines: OrderedLine[]) => void): Promise<void> {
    const { lines, ticked } = this;
    this.close();
    if (!ticked.length) return;
    const chosen = ticked.map(({ line, quantity }) => ({ ...line, Num: String(quantity.taken ?? '') }));
    const post = async () => {
      const { body } = await postForDocument(url, choiceEnvelope(chosen));
      const script = body?.callback?.scripttext;
      if (script) taken?.(chosen);
      runScript(script);
    };
    await send(post).catch(() => {
      if (this.lines === lines) this.open();
    });
  }
}

function choiceEnvelope(chosen: OrderedLine[]): string {
  const { model, action } = windowDocument()!.body;
  const values = {
    buttontext: '确定',
    shItem: JSON.stringify(chosen),
    __msgid: 'SaveOkButtoninfo',
    __syscurr_cmd_text: '确定',
  };
  return window.getParams(values, model, action);
}

export const lineChoice = () => reactive(new LineChoice()) as LineChoice;
