/*
 * Sets up a list whose rows are drawn by the machine cards.
 */
import { listScript } from '@/cards/list-script';
import { machineCards } from '@/equipment/equipment-cards';

listScript({ cards: machineCards });
