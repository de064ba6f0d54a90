/*
 * Sets up the inspection list, with the address that its scans ask.
 */
import { inspectionCards } from '@/equipment/equipment-cards';
import { machineList } from '@/equipment/equipment-list';

machineList(inspectionCards, 'appMinOrIns/insTaskScan');
