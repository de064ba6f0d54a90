/** What was negotiated with customers: with one, or the latest with all. */
import type { Negotiation } from '../company/negotiations.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';

/**
 * Gives the comments as a table in JSON, one row of text, author and time for each. Without
 * comments it gives an empty text instead of an empty table.
 */
function comments({ comments }: Negotiation, { session }: PageRequest): string {
  // The English word brings its own space, since it is joined directly to the name: "Li点评", but
  // "Li comment".
  const word = session.isChinese ? '点评' : ' comment';
  const rows = comments.map(({ name, time, text }) => [text, `${name}${word}`, time]);
  return rows.length ? JSON.stringify({ source: { table: { rows } } }) : '';
}

/** The drawing that was talked about, as the server puts it into a text. */
const withDrawing = ({ text, way }: Negotiation) =>
  way === '上门拜访' ? `${text}<br><img src="/erp/pictures/valve.svg" alt="图纸">` : text;

const list = tablePage<Negotiation>({
  title: '最新跟进',
  id: 'sysamobilephonesystemmanagereplylist_list',
  // Without `ord` in the address the negotiations with all customers are listed; with it, those of
  // the customer with that id.
  rows: ({ company, query }) =>
    company.negotiations.filter(
      ({ customer }) => !query.has('ord') || customer.id === Number(query.get('ord')),
    ),
  // This is the plain text, without the picture that `withDrawing` adds for the card.
  search: ({ customer, text }) => [customer.title, text],
  // The keys are the names that the placeholders in `fields` refer to. `ord` is the id of the
  // customer, not of the negotiation, because the button below opens that customer's talks. A
  // customer without contacts gets an empty name.
  cells: (one, request) => ({
    time: one.time,
    name: one.customer.title,
    contact: one.customer.contacts[0]?.name ?? '',
    way: one.way,
    intro: withDrawing(one),
    dp: comments(one, request),
    ord: one.customer.id,
  }),
  fields: [
    { text: '{@time}' },
    { text: '{@way}' },
    { caption: '客户', text: '{@name}' },
    { caption: '联系人', text: '{@contact}' },
    { text: '{@intro}' },
    { text: '{@dp}' },
    {
      text: '往来记录',
      url: '../../../sysn/view/sales/customer/CustomerTalks.ashx?ord={@ord}',
      action: '_url',
    },
  ],
});

export const pages: Pages = { 'sysa/mobilephone/systemmanage/replylist.asp': list };

export const entries: Entry[] = [
  {
    title: '最新跟进',
    ico: 'message',
    url: 'sysa/mobilephone/systemmanage/replylist.asp',
    count: ({ negotiations }) => negotiations.length,
    unit: '条',
  },
];
