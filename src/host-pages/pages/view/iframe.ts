import { startHostPage } from '@/host-pages/host-page';
import { LinkViewer } from '@/host-pages/link-viewer';
import LinkViewerView from '@/host-pages/LinkViewer.vue';

startHostPage(new LinkViewer(), LinkViewerView);
