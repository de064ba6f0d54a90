/** What a scanned code is searched for by. */
import { t } from '@/shell/language';
import type { ListPage } from './list-page';

/**
 * The part of a product's page address that names the product, or the number on a label; else the whole text. Labels
 * may need the server's help to be read, so the keyword comes later.
 */
export function keywordIn(code: string, use: (keyword: string) => void): void {
  if (code.indexOf('view.asp?V') > 0) return use(`QrUrl=${code.split('view.asp?')[1]}`);
  window.GB2312ToUtf8(code, (text) => {
    const number = text.split('\r\n').find((line) => line.startsWith(t('流水号：')));
    use(number ?? text);
  });
}

/** A terminal has read a code. */
export function searchByCode(list: ListPage | undefined, code: string): void {
  if (!code || !list) return;
  keywordIn(code, (keyword) => {
    const { val } = list.searchData;
    void list.search(keyword);
    // What a link says of a product means nothing to the user.
    if (keyword.startsWith('QrUrl=')) list.searchData.val = val;
  });
}
