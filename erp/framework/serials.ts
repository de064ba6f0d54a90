import type { PageDocument } from '../../src/shell/page-document.ts';
import { form } from './answers.ts';
import { carried, detailList, OpenLines } from './details.ts';
import { group } from './fields.ts';
import type { PageRequest } from './page.ts';

interface Serial {
  id: number;
  number: string;
}

/** The page on which serial numbers are chosen. The client knows its columns by their places. */
export function serialChoice(request: PageRequest, numbers: string[], chosen: string): PageDocument {
  const isChosen = (number: string) => chosen.split(',').includes(number);
  const columns = [
    carried<Serial>('@allselectcol', ({ number }) => (isChosen(number) ? '1' : '0')),
    carried<Serial>('id', ({ id }) => id),
    carried<Serial>('xlh', ({ number }) => number),
    carried<Serial>('num1', () => 1),
  ];
  const serials = numbers.map((number, place) => ({ id: place + 1, number }));
  const list = detailList('serials', '序列号', columns, new OpenLines('', serials));
  return form(request, { title: '选择序列号', groups: [group('serials', '序列号', [list])] });
}
