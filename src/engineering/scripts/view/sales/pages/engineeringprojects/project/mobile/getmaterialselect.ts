/*
 * Shows the material to choose from, with cards made by showMaterial.
 */
import { listScript } from '@/cards/list-script';
import { showMaterial } from '@/engineering/material-choice';

listScript({ cards: showMaterial });
