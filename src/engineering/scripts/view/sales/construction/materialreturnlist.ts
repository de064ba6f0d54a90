/** The list of material that projects have brought back. */
import { hidden } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { materialRules } from '@/engineering/project-lists';

listScript({ cards: [[{ column: 'status' }, hidden], ...materialRules(['title'], ['ApproveBtn', 'RkBtn'])] });
