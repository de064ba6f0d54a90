import { fileURLToPath } from 'node:url';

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
export const defaultHostUrl = erpUrl ?? `http://localhost:${port}/erp/sysa`;

/** The company whose subsidiaries are compared, by its number on the ERP server. */
export const comparedCompany = Number(process.env.COMPARED_COMPANY) || 46;
