import { FrequentContacts } from '@/office/frequent-contacts';
import FrequentContactsView from '@/office/FrequentContactsView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new FrequentContacts(), FrequentContactsView);
