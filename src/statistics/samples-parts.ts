/** Pages on which parts of the client can be tried with data of their own. What they tell goes to the console. */
import type { FilterMap, FilterRecord } from '@/list/filter-records';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';
import type { SortOption } from '@/list/sort-options';

export class SearchSample {
  searchData = { val: '1', readonly: true, canScan: true, canBack: false };

  onPageLoad(): void {
    app.addMessageEvent<SearchAnswer>(searchEvent, ({ keywords = '' }) => console.debug(keywords));
  }

  search(keyword: string): void {
    console.debug(keyword);
  }
}

const title = {
  id: 'title',
  caption: '互动主题',
  dbtype: 'string',
  type: 'text',
  source: {},
  post: '1',
  notnull: false,
  onlyread: false,
  minl: 0,
  maxl: 100,
  bit: 3,
  edit: true,
  visible: true,
  canset: false,
} as unknown as FilterRecord;

export class SortSample {
  datas = {
    // Some servers know their orders by numbers.
    sorts: ['互动主题', '发布时间', '互动主题', '发布时间'].map((name, place) => ({
      name,
      val: [place + 1, -place - 1],
      selVal: '',
    })) as unknown as SortOption[],
    condition: [title],
  };

  onPageLoad(): void {}

  sortChange(value: unknown): void {
    console.debug(value);
  }

  conditionChange(map: FilterMap): void {
    console.debug(map);
  }
}

export class MessageSample {
  onPageLoad(): void {}

  sendMessage(): void {
    app.sendMessage('testEvent', { msg: '这是一条测试消息' });
  }
}
