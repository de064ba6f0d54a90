/** The form of a sales project, and the page on which a line of it is edited: both run the same script. */
import { titleHolds, titleOf } from '@/document/titles';
import { CardCalculation } from '@/editor/card-calculation';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { lineHooks, takeSavedLines } from '@/editor/line-page';
import { LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';
import { savingBar } from '@/frame/bottom-bar';
import { windowDocument } from '@/shell/surface';
import { cardOfProject, changeOf, lineOfProject } from './project-line';

const fromtype = 'chancebill';
const LINES_CHANGED = 'chancemobilebillscan';
const LINE_SAVED = 'ChancebillMingxiData';

export const projectForm = (): EditorScript =>
  titleHolds(titleOf(windowDocument()?.body.bill), '明细') ? linePage() : wholeForm();

function linePage(): EditorScript {
  const calculation = new LineCalculation(lineOfProject);
  return {
    ...calculation.calls,
    hooks: {
      ...rounding,
      ...lineHooks(LINE_SAVED),
      loadScript: () => void Object.assign(form(), { fromtype, editCbName: LINES_CHANGED }),
      handleFieldFormul: (field) => calculation.change(field, changeOf(field)),
    },
  };
}

function wholeForm(): EditorScript {
  const scan = new FormScan({
    fromtype,
    message: LINES_CHANGED,
    page: 'Chance.ashx',
    codePage: 'ChanceMobileBillScan.ashx?fromtype=caigoubill',
    query: ['company', 'invoiceType'],
  });
  const calculation = new CardCalculation(cardOfProject);
  takeSavedLines(LINE_SAVED, undefined, 'row');
  return {
    hooks: {
      ...rounding,
      loadScript() {
        scan.start(form());
        form().bottomTools = savingBar('去确认');
      },
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
      handleFieldFormul: (field, position) => calculation.change(field, position, changeOf(field)),
    },
    commands: { AddScanfItem: () => scan.showLines() },
  };
}
