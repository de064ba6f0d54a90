/** Scanning material over the camera: into a requisition or a plan, and from what is left of it. */
import type { ScanScript } from '@/editor/editor-script';
import { ScanList } from '@/editor/scan-list';
import { postCode, scanTask } from '@/editor/scan-posts';
import { ScanQuantity } from '@/editor/scan-quantity';
import { scannedCodes } from '@/editor/scanned-codes';
import { withoutNoise } from '@/document/numbers';
import { holdPage } from '@/shell/leaving';
import { windowDocument } from '@/shell/surface';
import { leftOverChoice, type LeftOverLine } from './left-over-lines';

/** What was asked for too much may be taken back: the quantity has no bounds. */
class AskedQuantity extends ScanQuantity {
  override step(by: 1 | -1): void {
    this.put(withoutNoise((Number(this.taken) || 0) + by));
  }
  override take(text: string): string | undefined {
    return this.takeNumber(text);
  }
}

export class MaterialScan extends ScanList {
  override readonly Quantity = AskedQuantity;

  /** Materials are counted, not paid for. */
  override get amount(): undefined {
    return undefined;
  }

  /** Some forms show each line as soon as it is scanned. */
  constructor(override readonly tellsEachLine: boolean) {
    super();
  }
}

const address = () => window.getvirurl(windowDocument()?.url);

/** Posts each code; the script of the answer says what becomes of it. */
function askAboutCodes(): (code: string) => void {
  const codes = scannedCodes((code) => postCode(address(), code, { scanType: '0' }));
  return (code) => void (code && codes.send(code));
}

/** Each code brings what is left of the material; the ticked lines go into the form below. */
export function leftOverScan(): ScanScript {
  const choice = leftOverChoice();
  return {
    hooks: {
      getResult: askAboutCodes(),
      checkBoxSelect: (isTicked) => choice.tickAll(isTicked),
      confirmSelect: () => void choice.confirm(address(), (post) => holdPage(scanTask(post))),
    },
    commands: {
      AddScanfItem(lines?: LeftOverLine[] | null) {
        window.scanOverlay!.hasFoot = false;
        if (lines?.length) choice.ask(lines);
        else if (lines) choice.close();
      },
    },
  };
}

/** A single code, by which the list below is searched. */
export const surplusSearch = (): ScanScript => ({
  hooks: { getResult: askAboutCodes() },
  commands: {
    AddScanfItem() {
      window.scanOverlay!.hasFoot = false;
    },
  },
});
