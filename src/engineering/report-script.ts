/** What makes the document editor the report on the work of a day. */
import { showTexts } from '@/document/default-hooks';
import type { EditorScript } from '@/editor/editor-script';
import type { ShowVerifyInfo } from '@/shell/dialogs';
import { ConstructionReport } from './construction-report';
import { addWorker, pickRows, removeRow, report, takePicked } from './report-rows';
import { takeEntry, takeLimit, takePick } from './work-price';

/** What the server has against single rows stands below their fields. */
const showChecks: ShowVerifyInfo = (name, places, column, text) => {
  // The list is looked up by its dbname at the moment the server answers. When no visible list
  // bears that name, nothing is shown and nothing fails.
  const list = report().visibleLists.find(({ field }) => field.dbname === name);
  if (list) showTexts(list, places, column, text, 'last');
};

/**
 * Each call builds a new script: the page to render, the hooks by the names they are called under,
 * and the commands of the server. Both commands lead to the same function.
 */
export const reportScript = (): EditorScript => ({
  form: { page: ConstructionReport },
  hooks: {
    listAddCarDetail: addWorker,
    sureDeleteCar: removeRow,
    // The result is dropped with void, so the caller gets undefined and cannot wait for the rows.
    addProductDetails: (record) => void pickRows(record),
    productListViewRowAdd: (rows) => void takePicked(rows),
    // The cast satisfies the compiler and checks nothing at run time.
    mxCallback: (picked) => takePick(picked as Parameters<typeof takePick>[0]),
    inputtextendResult: takeEntry,
    // The second argument is left out, so position and list move up one place for takeLimit.
    updateMxCallData: (values, _script, position, list) => takeLimit(values, position, list),
  },
  commands: {
    'ListView.SVR_ShowCellsVerifyInfo': showChecks,
    'ListView.SVR_ShowCellsVerifyInfoAndScroll': showChecks,
  },
});
