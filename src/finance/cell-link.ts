/** Cells on the cards of payments that lead to the document which they name. */
import { cellContent } from '@/document/cells';
import type { CardField } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { linkArguments } from '@/document/link-call';
import { fillTemplate } from '@/document/templates';
import { form } from '@/editor/editor-script';
import { fromRoot } from '@/fields/link-address';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage } from '@/frame/reply-steps';

/** In the address names stand for cells of the row. What the card shows counts before. */
export function openCellLink({ formathtml = '' }: CardField, position: number): Promise<void> | void {
  const { details } = form();
  const card = details.cards[position];
  const link = linkArguments(formathtml, () => undefined);
  if (!card || !link || isBusy()) return undefined;
  const line = details.line(card);
  const valueOf = (name: string) => {
    const shown = fieldNamed(card.details, name);
    const cell = shown ? shown.value : line?.get(name);
    return cell === undefined ? undefined : (cellContent(cell).value ?? '');
  };
  const url = fromRoot(fillTemplate(String(link[1]), valueOf, { placeholders: ['@name'], url: true }));
  const envelope = window.getParams(null, 'bill', 'init');
  return runCommand({ url, envelope, button: {} }, [nothingCame, opensPage]);
}
