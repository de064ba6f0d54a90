import { listScript } from '@/cards/list-script';
import { postButton } from '@/engineering/project-lists';
import { stageCards } from '@/engineering/stage-cards';

listScript({ cards: stageCards, hooks: { buttonRequest: postButton() } });
