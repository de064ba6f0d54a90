/*
 * Runs machinePage on loading; the page's behaviour is all defined there.
 */
import { machinePage } from '@/equipment/equipment-list';

machinePage();
