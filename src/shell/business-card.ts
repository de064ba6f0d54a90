/** Fills the customer or contact form that opens next from a scanned business card. */
import type { Group, PageDocument } from './page-document';
import { pinyinOf } from './pinyin';

declare global {
  /** What the host has read on a card: lists of texts, in the order in which they stand there. */
  interface BusinessCard {
    name?: string[];
    organization?: string[];
    /** Job titles. */
    title?: string[];
    telephone?: string[];
    cellphone?: string[];
    fax?: string[];
    email?: string[];
    address?: string[];
    postcode?: string[];
    url?: string[];
    qq?: string[];
    weixinAcc?: string[];
    other?: string[];
  }
  interface UiMembers {
    /** Called with every document before its page opens. */
    onCQVMLPageHandle(document?: PageDocument): Promise<void> | void;
  }
  interface Window {
    /** The scanned card that waits for its form. */
    ScanObject?: ScannedCard | null;
  }
}

interface ScannedCard {
  /** 1 a company as customer, 2 a person as customer, 3 a customer's contact. */
  type: number;
  result: BusinessCard;
  /** The customer that a contact belongs to. */
  company?: string | number;
  companyname?: string;
}

type Source = (card: BusinessCard) => string | undefined | Promise<string | undefined>;

const first = (member: keyof BusinessCard) => (card: BusinessCard) => card[member]?.[0];
const second = (member: keyof BusinessCard) => (card: BusinessCard) => card[member]?.[1];
const all = (member: keyof BusinessCard, separator: string) => (card: BusinessCard) =>
  card[member]?.join(separator);

const customer = (card: BusinessCard) => first('organization')(card) || first('name')(card);
const person = (card: BusinessCard) => first('name')(card) || card.other?.[card.other.length - 1];

const pinyin =
  (source: (card: BusinessCard) => string | undefined): Source =>
  async (card) => {
    const text = source(card);
    return text && pinyinOf(text);
  };

const contact: Record<string, Source> = {
  job: first('title'),
  phone: first('telephone'),
  phone2: second('telephone'),
  mobile: first('cellphone'),
  email: first('email'),
  fax: first('fax'),
  qq: first('qq'),
  weixinAcc: first('weixinAcc'),
};

/** Where each value comes from, by group and field. */
const sources: Record<string, Record<string, Source>> = {
  custom_Info: {
    ...contact,
    name: customer,
    pym: pinyin(customer),
    address: all('address', ''),
    zip: first('postcode'),
    url: first('url'),
  },
  preson: {
    ...contact,
    person_name: person,
    pym: pinyin(person),
    zip: first('postcode'),
  },
  work: {
    product: all('other', ' '),
  },
  person_Info: {
    ...contact,
    person_name: person,
    pym: pinyin(person),
    mobile2: second('cellphone'),
    intro: all('other', ' '),
  },
};

async function fill(groups: Group[], { type, result, company, companyname }: ScannedCard): Promise<void> {
  for (const group of groups) {
    for (const field of group.fields ?? []) {
      const value = await sources[group.id ?? '']?.[field.id ?? '']?.(result);
      if (value) field.value = value;
      if (group.id === 'person_Info' && field.id === 'company' && type === 3 && company) {
        field.value = company;
        field.text = companyname;
      }
    }
  }
}

export const businessCardMembers = {
  onCQVMLPageHandle(document) {
    const card = window.ScanObject;
    if (!card || !document) return undefined;
    window.ScanObject = null;
    const { model, bill } = document.body;
    return model && bill?.groups ? fill(bill.groups, card) : undefined;
  },
} satisfies Partial<UiMembers>;
