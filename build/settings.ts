import { fileURLToPath } from 'node:url';

/** Hand-held terminals run old web views. */
export const browsers = 'chrome70';

export const alias = { '@': fileURLToPath(new URL('../src', import.meta.url)) };

/** The ERP server that the client talks to when its host has stored none. */
export const defaultHostUrl = process.env.ERP_URL ?? 'http://localhost:5173/erp/sysa';
