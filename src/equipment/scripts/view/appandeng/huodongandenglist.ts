/*
 * Runs andonList on loading; the list's behaviour is all defined there.
 */
import { andonList } from '@/equipment/equipment-list';

andonList();
