/** The cards of machines, and of what is to be done with them. Columns are known by their places and captions. */
import type { CardRule, Step, Which } from '@/cards/card-rules';
import { hidden, line, plainButtons, status, statusFirst, title, withoutMarkup } from '@/cards/card-steps';
import { cardsBy, type MakeCards } from '@/cards/list-script';
import { captionHolds } from './captions';

interface Kind {
  /** How many columns the titles take. */
  titles?: number;
  /** Where a status may stand; anywhere, unless it says otherwise. */
  status?: Which;
  setsStatus?: Step;
  /** The same for buttons. */
  buttons?: Which;
  /** There are buttons also where machines are there to choose from. */
  keepsButtons?: boolean;
}

function cardsOf({ titles = 2, setsStatus = statusFirst, keepsButtons, ...places }: Kind): MakeCards {
  const buttons = { named: 'extBtn', ...places.buttons };
  const makeCards = cardsBy([
    [{ column: titles === 1 ? 0 : [0, 1] }, withoutMarkup, title],
    [{ when: captionHolds('状态'), ...places.status }, setsStatus],
    ...(keepsButtons ? [] : [[{ ...buttons, url: 'isProcessChoose' }, hidden] as CardRule]),
    [buttons, plainButtons],
    [{}, line],
  ]);
  return (answer, page) => {
    // An answer without rows leaves no cards.
    page.list = [];
    return makeCards(answer, page);
  };
}

const nowhere: Which = { when: () => false };

export const andonCards = cardsOf({ titles: 1 });
export const machineCards = cardsOf({ titles: 1, buttons: { column: 9 } });
/** What belongs to one machine: its parts, and its history. */
export const recordCards = cardsOf({ titles: 1, status: nowhere, buttons: nowhere });
export const planCards = cardsOf({ titles: 1, status: { column: 5 }, buttons: nowhere });
export const inspectionCards = cardsOf({ buttons: { column: 9 } });
export const maintenanceCards = cardsOf({ buttons: { column: 9 }, setsStatus: status });
export const repairCards = cardsOf({});
export const reportedCards = cardsOf({ keepsButtons: true });
