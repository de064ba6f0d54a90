/** The page on which serial numbers are entered: each one that is scanned, and all of them in the end. */
import { call, run } from '../framework/answers.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, refuse } from '../framework/page.ts';

export const serialPage = (isKnown: (request: PageRequest, code: string) => boolean) =>
  formPage({
    open: () => ({ title: '序列号录入', tools: [], groups: [] }),
    scan(request) {
      const code = request.text('__currcodetext');
      if (isKnown(request, code)) refuse(`序列号重复：${code}`);
      return run(request, call('window.CAddXlhItem', code));
    },
    save: (request) => run(request, call('window.onSaveXlhData')),
  });
