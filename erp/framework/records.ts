import type { Company } from '../company/company.ts';

/** Records that only one subject knows. They are made when they are first asked for, and each company has its own. */
export function records<Records>(create: (company: Company) => Records): (company: Company) => Records {
  const known = new WeakMap<Company, Records>();
  return (company) => {
    if (!known.has(company)) known.set(company, create(company));
    return known.get(company)!;
  };
}
