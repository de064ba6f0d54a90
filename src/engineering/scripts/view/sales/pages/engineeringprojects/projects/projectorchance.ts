/** The list in which projects of all kinds are looked up. */
import { amount, beforeBlank, hidden, line, ownLink, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { ownStatus } from '@/engineering/project-lists';

listScript({
  cards: [
    [{ column: ['Title', 'CateName'] }, title],
    ownStatus('ApproveStatusName'),
    [{ column: ['CanDetail', '@ACSCOL'] }, hidden],
    [{ column: 'ContractSum' }, amount],
    [{ column: 'StartProject' }, beforeBlank],
    [{}, ownLink, line],
  ],
});
