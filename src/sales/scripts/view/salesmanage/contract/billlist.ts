/** The lists of contracts: all of them, those that wait for approval, and those that are about to end. */
import type { Placing, Step } from '@/cards/card-rules';
import {
  button,
  captioned,
  captionedAtLeast,
  line,
  linkByAction,
  plainLine,
  status,
  title,
  urgency,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { pictureAddress } from '@/cards/pictures';
import { t } from '@/shell/language';

/**
 * Several titles share one set of rules: a list under another name for the same thing is added
 * here.
 */
const waiting = ['待审批合同', '合同审批'];
const ending = ['到期合同', '合同到期', '即将到期合同'];

/**
 * The mark is the text '0', and void keeps that text from becoming the step's result.
 */
const notUrgent: Step = ({ card }) => void (card.showOrderUrgentLabel = '0');

/** The picture of the card, whose address is also one of its lines. */
const picture: Step = ({ card, item }) => {
  // The address is written into the item itself, and that same object goes to the avatar, so a
  // later change to the item shows there too.
  item.text = pictureAddress(String(item.text));
  card.avatar.push(item);
};

/**
 * A closing tag is the sign of markup: "<b>5</b>" becomes html, while "3 < 5" keeps its type.
 */
const markup: Step = ({ item }) => {
  if (String(item.text).includes('</')) item.type = 'html';
};

/**
 * Takes the label out of the text, since the caption already says it: "距离：3" becomes "3". It has
 * to run before plainLine.
 */
const distance: Step = ({ item }) => void (item.text = String(item.text).replace(t('距离：'), ''));

/** Plain texts come without captions from some servers. */
const isPlain = ({ item: { type } }: Placing) => type && type !== 'link';
/**
 * Without a field the type counts as '', which is in neither case a button.
 */
const isLinkButton = ({ field }: Placing) => ['message', 'link'].includes(field?.type ?? '');

listScript({
  cards: [
    [{}, linkByAction],
    [{ at: 0 }, notUrgent],
    [{ caption: '产品图片' }, picture],

    [{ title: waiting, at: 2 }, button],
    [{ title: waiting, at: 4 }, status],
    [{ title: waiting, at: 5 }, captioned('审批人员'), plainLine],

    [{ title: ending, at: 5 }, title],
    [{ title: ending, at: 6 }, plainLine],
    [{ title: ending, at: 7 }, captioned('距离'), distance, plainLine],
    [{ title: ending, at: [8, 9] }, button],

    [{ at: 0 }, title],
    [{ at: 1, when: isPlain }, captionedAtLeast('合同编号')],
    [{ at: 2, when: isPlain }, captionedAtLeast('签订日期')],
    [{ at: 5, template: '@xsry' }, title],
    [{ at: 5, template: '@spMan' }, captioned('当前审批人'), plainLine],
    [{ at: 5 }, status],
    [{ at: 6, template: ['@title', '@xsry'] }, title],
    [{ at: 6 }, plainLine],
    [{ at: 7 }, button],

    [{ template: 'UrgentType' }, urgency],
    [{}, markup],
    [{ control: 'bill.button.link' }, button],
    [{ when: isLinkButton }, button],
    [{ template: '@spzt' }, status],
    [{}, line],
  ],
});
