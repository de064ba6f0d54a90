/** Scanning into a confirmation of goods: the server keeps a list of what was scanned for each bill. */
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { addressValue } from '@/shell/addresses';
import { windowDocument } from '@/shell/surface';
import { type CodeSummary, DeviceCodes } from './device-codes';

interface Way {
  fromtype: string;
  message: string;
  page: string;
  scanPage: string;
}

export const goesOut: Way = {
  fromtype: 'kuoutbill',
  message: 'kuoutexec',
  page: 'KuoutExec.ashx',
  scanPage: 'KuoutScan.ashx',
};

const warehouse = () => addressValue(fieldNamed(fieldsOf(form().bill.groups), 'ck')?.value);

export function confirmationScript(way: Way): EditorScript {
  const bill = `?ord=${addressValue(windowDocument()?.body.bill?.ord)}`;
  const device = new DeviceCodes();
  const scan = new FormScan({
    ...way,
    page: way.page + bill,
    query: [],
    codeAddress: way.page + bill,
    codeValues: () => device.values(),
    scanAddress: () => `${way.scanPage}${bill}&ck_id=${warehouse()}`,
  });
  return {
    hooks: {
      loadScript: () => scan.start(form()),
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
    },
    commands: {
      AddScanfItem(summary: CodeSummary) {
        if (device.take(summary)) scan.showLines();
      },
    },
  };
}
