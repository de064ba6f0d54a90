/** The page on which the data of a colleague are read. */
import type { TopBarRecord } from '@/frame/top-bar';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** The order of the data. Others stand before them. */
const order =
  'sexname mz jg date1 xl zy xx tc ah mobile phone1 phone2 address fax email username ygid intro'.split(' ');

export class StaffDetail {
  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  namefield: Field = {};
  titlefield: Field = {};
  photofield: Field = {};
  fields: Field[] = [];

  onPageLoad(): void {
    this.topbar.topbarTitle = document.title = t('基本信息');
    // Without a document in the window the fields stay empty until pageReady is called with one.
    const sent = windowDocument();
    if (sent) this.pageReady(sent);
  }

  pageReady({ body: { bill } }: PageDocument): void {
    const fields = bill?.groups?.[0]?.fields ?? [];
    // A missing field becomes an empty object, so the three fields at the head of the page are
    // never undefined.
    const named = (name: string) => fields.find(({ id }) => id === name) ?? {};
    this.namefield = named('name');
    this.titlefield = named('title');
    this.photofield = named('Photos');
    const known = ['name', 'title', 'Photos', ...order];
    // Fields that aren't known come first, in the order of the server, and one without an id
    // counts among them. With email, dept, name and mobile sent, the result is dept, mobile,
    // email.
    this.fields = [
      ...fields.filter(({ id = '' }) => !known.includes(id)),
      ...order.flatMap((name) => fields.filter(({ id }) => id === name)),
    ];
  }
}
