/** The plan of a count. */
import { writeEntry } from '@/document/line-formulas';
import { editorScript, form } from '@/editor/editor-script';
import { placeScans } from '@/stock/place-scan';
import { countedLine } from '@/stocktaking/counted-line';

const places = placeScans({ bill: 'kuout', warehouseCheck: '../CkScan.ashx?Billtype=kuin' });

editorScript({
  form: countedLine,
  hooks: {
    handleFieldFormul: writeEntry,
    getIntoCkScanfPage: (field) => places.getIntoCkScanfPage?.(field),
    /** The filter is shown among the lines. */
    updateProduct() {
      for (const group of form().bill.groups ?? []) if (group.dbname === 'gpSearch') group.visible = false;
    },
  },
});
