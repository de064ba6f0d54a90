import { answer, message } from '../framework/answers.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';

/** The contacts of customers, in the older interface of the host. */
const contactsOf = records((company) =>
  company.customers
    .slice(0, 12)
    .flatMap(({ contacts }) => contacts.map(({ name, phone }) => ({ name, phone }))),
);

const list: Page = (request) =>
  answer(request, {
    model: 'report',
    action: 'init',
    report: { id: 'contacts_list', caption: '客户联系人', contacts: contactsOf(request.company) },
  });

const add: Page = (request) => {
  if (request.command !== 'save') {
    const fields = [
      { dbname: 'name', title: '姓名' },
      { dbname: 'mobile', title: '手机' },
    ];
    return answer(request, {
      model: 'bill',
      action: 'init',
      bill: { id: 'contactadd', caption: '添加联系人', groups: [{ fields }] },
    });
  }
  const name = request.text('name');
  if (!name) refuse('请填写姓名');
  contactsOf(request.company).unshift({ name, phone: request.text('mobile') });
  return message(request, '保存成功', { uitype: 'tooltip' } as object);
};

export const pages: Pages = {
  'sysa/mobilephone/contacts.asp': list,
  'sysa/mobilephone/contactadd.asp': add,
};
