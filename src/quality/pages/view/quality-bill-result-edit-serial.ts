import { openSerials } from '@/quality/open-serials';
import { serialPicker } from '@/quality/serial-picker';

openSerials(serialPicker);
