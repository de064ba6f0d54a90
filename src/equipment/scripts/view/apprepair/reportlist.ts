/*
 * Sets up a list whose rows are drawn by the reported cards.
 */
import { listScript } from '@/cards/list-script';
import { reportedCards } from '@/equipment/equipment-cards';

listScript({ cards: reportedCards });
