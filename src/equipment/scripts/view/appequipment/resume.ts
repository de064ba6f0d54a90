/*
 * Sets up a list whose rows are drawn by the record cards.
 */
import { listScript } from '@/cards/list-script';
import { recordCards } from '@/equipment/equipment-cards';

listScript({ cards: recordCards });
