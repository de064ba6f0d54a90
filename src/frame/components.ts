/** What stands around the fields of a page, under global names like the field components. */
import { late } from '@/fields/late';
import ApproverLayer from './ApproverLayer.vue';
import BottomBar from './BottomBar.vue';
import CommitSheet from './CommitSheet.vue';
import DetailButtons from './DetailButtons.vue';
import MessageDialog from './MessageDialog.vue';
import SecondaryDialog from './SecondaryDialog.vue';
import TabLine from './TabLine.vue';
import TopBar from './TopBar.vue';

export const frameComponents = {
  topbar: TopBar,
  'bottom-tool': BottomBar,
  'commit-layer': CommitSheet,
  'sp-layer': ApproverLayer,
  'scroll-area': late(() => import('./ScrollArea.vue')),
  'detail-buttons': DetailButtons,
  'gx-zx-step': late(() => import('./ProcessSteps.vue')),
  'progress-circle': late(() => import('./ProgressCircle.vue')),
  'step-bar': late(() => import('./StepBar.vue')),
  'tab-line': TabLine,
  tabs: late(() => import('./TabRow.vue')),
  'top-title': late(() => import('./TopTitle.vue')),
  'dialog-message': MessageDialog,
  'dialog-secondary': SecondaryDialog,
  'dialog-loaderfail-message': late(() => import('./LoadingFailures.vue')),
  'dialog-loaderfail-message-common': late(() => import('./LoadingExceptions.vue')),
  'dialog-showmore-message': late(() => import('./ShowMore.vue')),
  'tel-layer': late(() => import('./PhoneLayer.vue')),
};

type FrameComponents = typeof frameComponents;

declare module 'vue' {
  interface GlobalComponents extends FrameComponents {}
}
