/*
 * Registers the card maker for wages with the list on import.
 */
import { listScript } from '@/cards/list-script';
import { wageCards } from '@/office/wages';

listScript({ cards: wageCards });
