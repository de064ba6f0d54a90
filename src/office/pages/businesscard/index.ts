import { AddressBook } from '@/office/address-book';
import AddressBookView from '@/office/AddressBookView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new AddressBook(), AddressBookView);
