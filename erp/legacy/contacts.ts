import { answer, message } from '../framework/answers.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';

/** The contacts of customers, in the older interface of the host. */
const contactsOf = records((company) =>
  company.customers
    .slice(0, 12)
    .flatMap(({ contacts }) => contacts.map(({ id, name, phone }) => ({ id, name, phone }))),
);

const list: Page = (request) =>
  answer(request, {
    model: 'report',
    action: 'init',
    report: { id: 'contacts_list', caption: '客户联系人', contacts: contactsOf(request.company) },
  });

const edit: Page = (request) => {
  const contacts = contactsOf(request.company);
  const contact = request.named(contacts);
  if (request.command !== 'save') {
    const fields = [
      { dbname: 'name', title: '姓名', value: contact?.name },
      { dbname: 'mobile', title: '手机', value: contact?.phone },
    ];
    return answer(request, {
      model: 'bill',
      action: 'init',
      bill: { id: 'contactadd', caption: contact ? '修改联系人' : '添加联系人', groups: [{ fields }] },
    });
  }
  const name = request.text('name');
  if (!name) refuse('请填写姓名');
  const entered = { name, phone: request.text('mobile') };
  if (contact) Object.assign(contact, entered);
  else contacts.unshift({ id: Math.max(...contacts.map(({ id }) => id)) + 1, ...entered });
  return message(request, '保存成功', { uitype: 'tooltip' } as object);
};

export const pages: Pages = {
  'sysa/mobilephone/contacts.asp': list,
  'sysa/mobilephone/contactadd.asp': edit,
};
