/** Lists of work on machines: a machine is scanned to see what there is for it, or to open its page. */
import { listScript, type MakeCards } from '@/cards/list-script';
import { andonCards } from './equipment-cards';
import { machineScan, scanButton } from './equipment-scan';

/** Publishes the private script of a list. The page over the camera runs the same script. */
export const machineList = (cards: MakeCards, service: string): void =>
  listScript({ cards, hooks: { ...machineScan(service), ...scanButton } });

/** The same for lists of andon calls, which have no button of their own for a scan. */
export const andonList = (): void =>
  listScript({ cards: andonCards, hooks: machineScan('appEquipment/scan') });

/** What is known of a machine's faults and care. The codes of machines may be links there. */
export const machinePage = (): void =>
  listScript({ hooks: { ...machineScan('navigation/allScan', { takesLinks: true }), ...scanButton } });
