/*
 * Shows the stages as cards and sends button requests through postButton.
 */
import { listScript } from '@/cards/list-script';
import { stageCards } from '@/engineering/stage-cards';
import { postButton } from '@/list/button-list';

listScript({ cards: stageCards, hooks: { buttonRequest: postButton() } });
