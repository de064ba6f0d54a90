/** Cards of material: what was checked for an order, and what is left over in the workshop. */
import type { CardRule, Step } from '@/cards/card-rules';
import { markupLink, picture, textIn } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { linkArguments } from '@/document/link-call';
import type { LinkRecord } from '@/shell/services';

/** The cell is a call that describes a link, with the names of columns in it. */
const describedLink: Step = ({ item, cell }) => {
  const link = linkArguments(textIn(item), (name) => textOf(cell(name)));
  if (!link) return;
  const { text, url }: Partial<LinkRecord> = app.CLinkHtml(...link);
  if (url) Object.assign(item, { type: 'html', url });
  if (text) item.text = text;
};

export const pictureIn = (column: string): CardRule => [{ column }, picture];

export const links: CardRule = [{}, markupLink, describedLink];
