/** The list of requisitions of material for projects. */
import { listScript } from '@/cards/list-script';
import { materialRules } from '@/engineering/project-lists';

listScript({ cards: materialRules(['title', 'LeaderName'], ['ApproveBtn', 'CkBtn']) });
