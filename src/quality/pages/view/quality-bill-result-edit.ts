import { openForm } from '@/editor/open-form';
import { ResultSplit } from '@/quality/result-split';
import ResultSplitView from '@/quality/ResultSplitView.vue';

openForm(new ResultSplit(), ResultSplitView);
