import { openSerials } from '@/quality/open-serials';
import { SerialPicker } from '@/quality/serial-picker';

openSerials(() => new SerialPicker());
