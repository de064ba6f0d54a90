/** The acceptance bills that a customer's payment may draw on: their cards, and how the ticked ones become a part of it. */
import type { Step } from '@/cards/card-rules';
import { cellInAnyCase } from '@/cards/card-steps';
import type { ListScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isBusy, runCommand } from '@/frame/commands';
import { runsScript } from '@/frame/reply-steps';
import { applicationRoot } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { holdToEnd } from '@/shell/leaving';
import { currentWindow } from '@/shell/surface';
import { moneyPlaces } from './amounts';
import { type AcceptancePicker, AMOUNT } from './acceptance-picker';
import { paymentCards } from './payment-cards';
import { answerPayment } from './payment-pages';

const picker = () => window.newApp as AcceptancePicker;

/** The number stays apart from its currency: the ticked ones are added up. */
const amount: Step = ({ item, value, column, cell }) => {
  const number = readNumber(textOf(value));
  if (!Number.isNaN(number)) item.text = fixedDecimals(number, moneyPlaces());
  item.fronttext = fillTemplate(column?.fronttext ?? '', (name) => textOf(cell(name)), {
    placeholders: ['@name'],
  });
  item.isNumber = true;
};

const rules = paymentCards(['票据包号', '经手人'], [{ named: AMOUNT }, amount]);

/** The first bill has the address to which all that are ticked are posted. */
function choose(): Promise<void> | void {
  if (isBusy()) return undefined;
  const { list, qvml } = picker();
  const [first] = list;
  const idOf = (card: typeof first) => textOf(card && cellInAnyCase(card)('id'));
  const address = textOf(first && cellInAnyCase(first)('extbtn'));
  if (!address) return currentWindow()?.close();
  const ids = list.filter(({ checked }) => checked).map(idOf);
  const path = address.replace(`id=${idOf(first)}&`, () => `id=${ids.join(',')}&`).replace(/\.\.\//g, '');
  const { model, action } = qvml.body;
  const command = {
    url: applicationRoot() + path,
    envelope: window.getParams(null, model, action),
    button: {},
  };
  return holdToEnd(runCommand(command, [runsScript]));
}

export const acceptanceBills: ListScript<AcceptancePicker> = {
  cards: rules,
  hooks: {
    showMultiSelect: () => void Object.assign(picker(), { isMultiSelect: true, showPayListCheck: true }),
    selectOk: () => void choose(),
  },
  commands: { BABalance: (text: string) => answerPayment(parseJson(text)) },
};
