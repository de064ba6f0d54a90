/*
 * Sets up the plan list, with the address that its scans ask.
 */
import { planCards } from '@/equipment/equipment-cards';
import { machineList } from '@/equipment/equipment-list';

machineList(planCards, 'appMinOrIns/minPlanScan');
