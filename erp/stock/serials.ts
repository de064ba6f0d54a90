/** The page on which serial numbers are entered: each one that is scanned, and all of them in the end. */
import { call, form, run } from '../framework/answers.ts';
import { type Page, type PageRequest, refuse } from '../framework/page.ts';

export const serialPage =
  (isKnown: (request: PageRequest, code: string) => boolean): Page =>
  (request) => {
    const code = request.text('__currcodetext');
    if (request.command === 'sys.global.pagescanfcallback') {
      return isKnown(request, code)
        ? refuse(`序列号重复：${code}`)
        : run(request, call('window.CAddXlhItem', code));
    }
    if (request.command) return run(request, call('window.onSaveXlhData'));
    return form(request, { title: '序列号录入', groups: [] });
  };
