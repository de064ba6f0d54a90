import { CompactPage } from '@/detail/compact-page';
import CompactView from '@/detail/CompactView.vue';
import { frameComponents } from '@/frame/components';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';
import { currentWindow, windowDocument } from '@/shell/surface';

installShell();
window.onPageInit = () => {
  window.__currwin = currentWindow();
  const document = windowDocument();
  if (document) mountPage(new CompactPage(), CompactView, frameComponents).pageReady(document);
};
