import { startEditor } from '@/host-pages/editor-page';

void startEditor();
