import { fileURLToPath } from 'node:url';
import type { Product } from '../src/legacy/product.ts';

/** Hand-held terminals run old web views. */
export const browsers = 'chrome70';

export const alias = { '@': fileURLToPath(new URL('../src', import.meta.url)) };

/** The folder that the built client is served from. */
export const dist = process.env.CLIENT_DIST ?? fileURLToPath(new URL('../dist', import.meta.url));

/** The port that `npm start` serves on. */
export const port = Number(process.env.PORT) || 5173;

/** The base URL of a real ERP server, normally ending in "/sysa". Without one the example company answers. */
export const erpUrl = process.env.ERP_URL;

/** The log-in session on that server. */
export const erpSession = process.env.ERP_SESSION ?? '';

/** The ERP server that the client talks to when its host has stored none. */
export const defaultHostUrl = erpUrl || `http://localhost:${port}/erp/sysa`;

/**
 * The company behind the app, as the pages about it name it. Addresses may be relative to the client's root. JSON text in
 * `PRODUCT` replaces members.
 */
export const product: Product = {
  title: '移动办公，业务随行',
  agreement: '/erp/site/agreement.html',
  privacy: '/erp/site/privacy.html',
  feedback: 'view/advice/advice_cus_mobile.html',
  feedbackHandler: '/erp/site/product/quorvel_advice_cus.asp',
  phones: { 客服中心: '400-000-1001', 服务监督: '400-000-1002', 公司总机: '010-0000-1000' },
  /** For the web services of the map, of which older pages take any. */
  mapKeys: [],
  /** The host application in which pages are tried out. */
  developmentApp: 'development',
  /** The build for Apple's devices that keeps to what web views can do. */
  webApp: 'web',
  ...(JSON.parse(process.env.PRODUCT ?? '{}') as Partial<Product>),
};

/** The company whose subsidiaries are compared, by its number on the ERP server. */
export const comparedCompany = Number(process.env.COMPARED_COMPANY) || 46;
