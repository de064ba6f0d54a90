/*
 * Registers the cards for choosing serial numbers as soon as it is imported.
 */
import { serialList } from '@/office/serial-list';

serialList();
