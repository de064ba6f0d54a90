/**
 * A scanned product may stand for several lines of other documents. The user ticks those that are meant, on a sheet over
 * the form or the camera, and says how much there is of each.
 */
import { markRaw, reactive } from 'vue';
import { withoutNoise } from '@/document/numbers';
import { formHeader } from '@/fields/form';
import { late } from '@/fields/late';
import { runScript } from '@/frame/reply-steps';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';
import { postForDocument } from './scan-posts';
import { ScanQuantity } from './scan-quantity';

const ChoiceLines = late(() => import('./ChoiceLines.vue'));

/** A line that may be meant. What the sheet doesn't show of it goes back to the server as it came. */
export interface OfferedLine extends Partial<Record<string, string | number>> {
  UnitName?: string;
}

/** What the lines are, and which of their members the sheet shows. */
export interface OfferedKind {
  /** The title of the sheet, where it has another than usual. */
  title?: string;
  name: string;
  quantity: string;
  /** What else is told of a line: a label, if it needs one, and a member. */
  facts: readonly (readonly [label: string, member: string])[];
}

/** There is something of each line: nothing gives way to the quantity that the server has proposed. */
export class OfferedQuantity extends ScanQuantity {
  step(by: 1 | -1): void {
    if (withoutNoise(Number(this.taken) + by) > 0) super.step(by);
  }

  protected refuse(): void {
    this.accept(this.scanned);
  }

  /** An input that was emptied holds it again. */
  restore(): void {
    const { datas, scanned } = this;
    if (Number(formHeader().numberbit) && !(Number(datas.value) > 0)) datas.value = scanned;
    super.restore();
  }
}

/** Runs a post when its turn has come. */
type Send = (post: () => Promise<void>) => Promise<void>;

interface Confirming<Line> {
  /** Goes with the lines. */
  values?: Record<string, string>;
  /** Hears of the lines before the answer's script runs. */
  taken?(lines: Line[]): void;
}

interface ChoiceLine<Line> {
  line: Line;
  quantity: OfferedQuantity;
  isTicked: boolean;
}

/** The sheet of the page that the script runs on. */
const sheet = () => (window.scanOverlay ?? form()).sheet;

export class LineChoice<Line extends OfferedLine = OfferedLine> {
  lines: ChoiceLine<Line>[] = [];

  constructor(readonly kind: OfferedKind) {}

  /** Asks about other lines than before. */
  ask(lines: Line[]): void {
    this.lines = lines.map((line) => ({
      line,
      quantity: new OfferedQuantity(line[this.kind.quantity], () => this.count()),
      isTicked: false,
    }));
    this.open();
  }

  private open(): void {
    const { title } = this.kind;
    const rows = { view: markRaw(ChoiceLines), given: { choice: this } };
    Object.assign(sheet(), { isOpen: true, rows }, title && { title });
    this.count();
  }

  close(): void {
    sheet().isOpen = false;
  }

  tick(line: ChoiceLine<Line>): void {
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

  private get ticked(): ChoiceLine<Line>[] {
    return this.lines.filter(({ isTicked }) => isTicked);
  }

  /**
   * Posts the ticked lines. The sheet goes at once, and comes again as it was when they didn't get through, unless
   * another question has come meanwhile.
   */
  async confirm(url: string, send: Send, { values, taken }: Confirming<Line> = {}): Promise<void> {
    const { lines, ticked } = this;
    this.close();
    if (!ticked.length) return;
    const chosen = ticked.map(({ line, quantity }) => ({
      ...line,
      [this.kind.quantity]: String(quantity.taken ?? ''),
    }));
    const post = async () => {
      const { body } = await postForDocument(url, choiceEnvelope(chosen, values));
      const script = body?.callback?.scripttext;
      if (script) taken?.(chosen);
      runScript(script);
    };
    await send(post).catch(() => {
      if (this.lines === lines) this.open();
    });
  }
}

function choiceEnvelope(chosen: OfferedLine[], more: Record<string, string> = {}): string {
  const { model, action } = windowDocument()!.body;
  const values = {
    buttontext: '确定',
    shItem: JSON.stringify(chosen),
    ...more,
    __msgid: 'SaveOkButtoninfo',
    __syscurr_cmd_text: '确定',
  };
  return window.getParams(values, model, action);
}

export const lineChoice = <Line extends OfferedLine>(kind: OfferedKind) =>
  reactive(new LineChoice<Line>(kind)) as unknown as LineChoice<Line>;
