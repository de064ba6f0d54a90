/** Products scanned into a request for goods, whose amount only some see. */
import { ScanList } from '@/editor/scan-list';
import { windowDocument } from '@/shell/surface';

export class RequestScan extends ScanList {
  get amount(): string | number | undefined {
    return windowDocument()?.isShowBottomCommitMoney === true ? super.amount : undefined;
  }
}
