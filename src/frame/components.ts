/** What stands around the fields of a page, under global names like the field components. */
import ApproverLayer from './ApproverLayer.vue';
import BottomBar from './BottomBar.vue';
import CommitSheet from './CommitSheet.vue';
import MessageDialog from './MessageDialog.vue';
import ScrollArea from './ScrollArea.vue';
import SecondaryDialog from './SecondaryDialog.vue';
import TopBar from './TopBar.vue';

export const frameComponents = {
  topbar: TopBar,
  'bottom-tool': BottomBar,
  'commit-layer': CommitSheet,
  'sp-layer': ApproverLayer,
  'scroll-area': ScrollArea,
  'dialog-message': MessageDialog,
  'dialog-secondary': SecondaryDialog,
};

type FrameComponents = typeof frameComponents;

declare module 'vue' {
  interface GlobalComponents extends FrameComponents {}
}
