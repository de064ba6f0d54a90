import { openForm } from '@/editor/open-form';
import { back, ScanWindow } from '@/editor/scan-window';
import ScanWindowView from '@/editor/ScanWindowView.vue';

openForm(new ScanWindow(), ScanWindowView, { back });
