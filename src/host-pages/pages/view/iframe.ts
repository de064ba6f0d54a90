import { openOwnPage } from '@/own-pages/open';
import { LinkViewer } from '@/host-pages/link-viewer';
import LinkViewerView from '@/host-pages/LinkViewer.vue';

openOwnPage(new LinkViewer(), LinkViewerView);
