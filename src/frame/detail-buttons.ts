/** The buttons above a detail list, with which rows are added. The server names the variant in a bit of markup. */
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, ToolButton } from '@/shell/page-document';
import { isTerminal } from '@/shell/native';

/** What the page is told of a tap. */
export type AddEvent = 'sdadd' | 'scanadd' | 'htadd' | 'bjadd';

export interface AddButton {
  text: string;
  event: AddEvent;
  /** The record that says what is added. */
  record?: ToolButton | Field;
}

export interface ButtonGroup extends Omit<Field, 'children'> {
  children?: ToolButton[];
}

const button = (text: string | undefined, event: AddEvent, record?: AddButton['record']): AddButton => ({
  text: text ?? '',
  event,
  record,
});

/** Terminals scan with a key of their own. */
const unlessTerminal = (add: AddButton) => (isTerminal() ? [] : [add]);

/** On these pages, the scanner of a terminal takes the place of the button also where it is there otherwise. */
const scannedReturns = ['生产退料添加', '生产废料添加'];

export function addButtons(group: ButtonGroup, title = ''): AddButton[] {
  const variant = /^<div>(.*)<\/div>$/.exec(group.formathtml ?? '')?.[1];
  const [first, second] = group.children ?? [];
  const isReturn = title.includes(t('退货'));
  const byHand = button(t('手动添加'), 'sdadd');
  const byScan = button(t('扫描添加'), 'scanadd');
  const fromContract = button(t('选择合同'), 'htadd');
  const own = button(group.title, 'sdadd', group as Field);
  const ofFirst = first && button(first.title, 'sdadd', first);

  switch (variant) {
    case 'hidden':
      return [];
    case '0':
      return isReturn ? [fromContract] : [];
    case 'common':
      return [byHand, ...unlessTerminal(byScan)];
    case 'bx':
      return [byHand, button(t('选择发票'), 'scanadd')];
    case 'commonbutton':
      if (!ofFirst) break;
      return [ofFirst, ...(second ? unlessTerminal(button(second.title, 'scanadd')) : [])];
    case 'scan':
      return [button(t('手动添加'), 'bjadd'), byScan];
    case 'shouhuo':
      return [own, ...unlessTerminal(byScan)];
  }
  if (ofFirst && variant !== '') {
    return [...(first.url ? [ofFirst] : []), ...(second?.url ? [byScan] : [])];
  }
  switch (variant) {
    case '00':
      return [byHand];
    case 'Button_Report':
    case 'ExpenseApply':
      return [own];
    case 'onlyScan':
      return [button(group.title, 'scanadd')];
  }
  const pageTitle = window.newApp?.topbar?.topbarTitle ?? '';
  const hasScanner = isTerminal() && scannedReturns.some((name) => pageTitle === t(name));
  const scans = !hasScanner && isSet(title) && !isReturn && !group.dbname?.includes('Buttons');
  return [...(isReturn ? [fromContract] : []), byHand, ...(scans ? [byScan] : [])];
}
