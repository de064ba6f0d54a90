/** Material that was taken for production and is still left: a scanned product may have been taken several times. */
import { lineChoice, type OfferedLine } from '@/editor/line-choice';

export const leftOverChoice = () =>
  lineChoice({
    title: '领料剩余数量',
    name: 'protitle',
    quantity: 'num1',
    facts: [
      ['产品编号', 'order1'],
      ['产品型号', 'type1'],
      ['领料编号', 'llBH'],
      ['关联单据', 'parTitle'],
    ],
  });

export type LeftOverLine = OfferedLine;
