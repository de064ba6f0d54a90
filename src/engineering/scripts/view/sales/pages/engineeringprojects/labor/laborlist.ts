/** The list of labour on projects. */
import { furtherStatus, line, ownLink, rowButtons, title, withUnit } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { postButton } from '@/list/button-list';

// The key is read from the column id, in exactly this spelling: in a row with Id 1 and id 7, a
// button posts 7.
listScript({
  cards: [
    [{ column: 'Title' }, title],
    [{ column: ['ApprovalStatus', 'AcceptanceResult'] }, furtherStatus],
    [{ column: 'op' }, rowButtons('id')],
    [{}, ownLink, withUnit, line],
  ],
  hooks: { buttonRequest: postButton() },
});
