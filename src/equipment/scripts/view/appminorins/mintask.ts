/*
 * Sets up the maintenance list, with the address that its scans ask.
 */
import { maintenanceCards } from '@/equipment/equipment-cards';
import { machineList } from '@/equipment/equipment-list';

machineList(maintenanceCards, 'appMinOrIns/minTaskHandleScan');
