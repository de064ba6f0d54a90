import { openForm } from '@/editor/open-form';
import DateRangeBox from '@/fields/DateRangeBox.vue';
import { field } from '@/fields/field';
import PnumBox from '@/fields/PnumBox.vue';
import { DocumentForm } from '@/office/document-form';
import { LabelControl } from '@/office/document-label';
import { DocumentQuantity } from '@/office/document-quantity';
import { DocumentTerm } from '@/office/document-term';
import DocumentLabels from '@/office/DocumentLabels.vue';
import { beginBeforeScript } from '@/shell/start';

openForm(
  new DocumentForm(),
  undefined,
  {},
  {
    'label-box': field(LabelControl, DocumentLabels),
    'pnum-box': field(DocumentQuantity, PnumBox),
    'date-range-box': field(DocumentTerm, DateRangeBox),
  },
);
beginBeforeScript();
