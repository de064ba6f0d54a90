import { call, run } from './answers.ts';
import { carried, detailList, OpenLines } from './details.ts';
import { group } from './fields.ts';
import type { Page, PageRequest } from './page.ts';
import { formPage } from './form.ts';

interface Serial {
  id: number;
  number: string;
}

/** The page on which serial numbers are chosen. The client knows its columns by their places. */
export const serialChoice = (
  numbersOf: (request: PageRequest) => { numbers: string[]; chosen: string | null },
): Page =>
  formPage({
    open(request) {
      const { numbers, chosen } = numbersOf(request);
      const isChosen = (number: string) => chosen?.split(',').includes(number);
      const columns = [
        carried<Serial>('@allselectcol', ({ number }) => (isChosen(number) ? '1' : '0')),
        carried<Serial>('id', ({ id }) => id),
        carried<Serial>('xlh', ({ number }) => number),
        carried<Serial>('num1', () => 1),
      ];
      const serials = numbers.map((number, place) => ({ id: place + 1, number }));
      const list = detailList('serials', '序列号', columns, new OpenLines('', serials));
      return { title: '选择序列号', tools: [], groups: [group('serials', '序列号', [list])] };
    },
    save: (request) => run(request, call('window.onSaveXlhData')),
  });
