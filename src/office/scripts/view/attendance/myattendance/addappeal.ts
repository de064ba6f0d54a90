/** An employee appeals a clock time. */
import { editorScript, form } from '@/editor/editor-script';
import { prepareAppeal } from '@/office/clock-appeal';

editorScript({
  hooks: {
    DealInitPageData() {
      // A bill without groups stays as it is; of several groups only the first is changed.
      const [group] = form().bill.groups ?? [];
      if (group) group.fields = prepareAppeal(group.fields);
    },
  },
});
