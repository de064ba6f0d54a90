/*
 * Sets up the repair list, with the address that its scans ask.
 */
import { repairCards } from '@/equipment/equipment-cards';
import { machineList } from '@/equipment/equipment-list';

machineList(repairCards, 'appRepair/approveListScan');
