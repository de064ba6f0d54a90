import { startHostPage } from '@/host-pages/host-page';
import { messages } from '@/host-pages/log-kinds';
import { PhoneLog } from '@/host-pages/phone-log';
import PhoneLogView from '@/host-pages/PhoneLog.vue';

startHostPage(new PhoneLog(messages), PhoneLogView);
