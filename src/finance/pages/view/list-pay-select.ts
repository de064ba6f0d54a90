import { AcceptancePicker } from '@/finance/acceptance-picker';
import AcceptancePickerView from '@/finance/AcceptancePickerView.vue';
import { openListPage } from '@/list/open';

const page = new AcceptancePicker();
openListPage(page, AcceptancePickerView);
