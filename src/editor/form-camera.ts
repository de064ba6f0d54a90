/** The camera of a form that scans: on phones a page lies over it, which the server makes. */
import { type BillValues, formValues, heldUnder } from '@/document/bill-values';
import { valuesToStore } from '@/document/lines-refresh';
import { onceDeleted } from '@/frame/commands';
import { addressValue } from '@/shell/addresses';
import type { ScanDocument } from '@/shell/scan-purposes';
import { form } from './editor-script';
import type { ScanLines } from './scan-lines';
import { type GrownLines, grownMessage, lostCodeMessage, postForDocument, scanTask } from './scan-posts';
import { Sum } from './sum';
import { goodsById, quantityIn } from './goods-count';

/** How a form has its camera opened. */
export interface CameraOpening {
  /** The window message on which the form fetches its lines. */
  message: string;
  /**
   * The form's own server page, which learns the lines before the scan page opens. Without one, the scan page learns
   * them itself, with the request for it.
   */
  page?: string;
  /** The server page that takes codes. */
  codePage?: string;
  /** Where the page over the camera comes from, if not from there. There may be none before the form is filled in. */
  cameraPage?(): string | undefined;
  /** The fields of the form that it is opened with. */
  query?: string[];
  /** What it is asked for with. */
  scanValues?(): BillValues;
  /** It is asked for as any other page. */
  opensPage?: boolean;
  /** What it learns beside its own document. */
  tells?(): Partial<ScanDocument>;
}

const linesNow = () => goodsById(form().scannedList.list);

function piecesNow(): number {
  const { headers, rows } = form().scannedList.list ?? {};
  const sum = new Sum();
  for (const row of rows ?? []) if (row) sum.add(quantityIn(headers ?? [])(row));
  return sum.value;
}

export class FormCamera {
  /** The lines as they were when the camera started. */
  private atStart = new Map<string, number>();
  private piecesAtStart = 0;

  constructor(
    private readonly form: CameraOpening,
    private readonly lines: ScanLines,
    /** Whether the server knows the lines, and the form those of the server. */
    private readonly prepare: () => Promise<boolean>,
  ) {}

  /** The page over the camera may miss an answer. It asks how many pieces the lines had that have more by now. */
  answerQuestions(): void {
    const look = async (): Promise<GrownLines> => {
      await scanTask(() => this.lines.hasMoreGoods());
      const grown: Record<string, number> = {};
      for (const [id, count] of linesNow()) {
        const before = this.atStart.get(id) ?? 0;
        if (count > before) grown[id] = before;
      }
      return grown;
    };
    app.addMessageEvent<string>(lostCodeMessage(this.form.message), async (reply) => {
      app.sendMessage(reply, await look().catch(() => 'unknown'));
    });
    const count = async () => {
      await scanTask(() => this.lines.hasMoreGoods());
      return piecesNow() - this.piecesAtStart;
    };
    app.addMessageEvent<string>(grownMessage(this.form.message), async (reply) => {
      app.sendMessage(reply, await count().catch(() => 'unknown'));
    });
  }

  async open(): Promise<void> {
    const document = await onceDeleted(() => this.askForPage());
    if (!document) return;
    // By now, the form has caught up with the server.
    this.atStart = linesNow();
    this.piecesAtStart = piecesNow();
    window.LoadBillScanfBox(document);
  }

  private async askForPage(): Promise<ScanDocument | undefined> {
    const { page, message, scanValues = page === undefined ? valuesToStore : formValues } = this.form;
    if (!(await this.prepare())) return undefined;
    const url = this.address();
    if (!url) return undefined;
    const kind = this.form.opensPage ? ['bill', 'init'] : [];
    const ask = () => postForDocument(url, window.getParams(scanValues(), ...kind));
    // The user has been told of a failure by then.
    const document = await scanTask(ask).catch(() => undefined);
    return document && { ...document, ...this.form.tells?.(), url, cbName: message };
  }

  private address(): string | undefined {
    const { codePage, cameraPage = () => codePage, query = [] } = this.form;
    const address = cameraPage();
    if (!address) return undefined;
    const values = query.map((name) => `&${name}=${addressValue(heldUnder(name))}`);
    return window.getvirurl(address + values.join(''));
  }
}
