import { openOwnPage } from '@/own-pages/open';
import { calls } from '@/host-pages/log-kinds';
import { PhoneLog } from '@/host-pages/phone-log';
import PhoneLogView from '@/host-pages/PhoneLog.vue';

openOwnPage(new PhoneLog(calls), PhoneLogView);
