/** How the phone was asked to be, by the address it was opened with. */
const asked = new URLSearchParams(location.search);

/** "alps" makes the device a hand-held terminal with a scan engine. */
export const vendor = asked.get('vendor') ?? 'browser';

export const isTerminal = vendor === 'alps';

export const language = asked.get('language') ?? 'cn';

/** Where the ERP application begins: server pages lie below it in "sysa", "sysn" and others. */
export const root = `${location.origin}/erp/`;

/** The first server page, relative to the application root. */
export const homePage = 'sysn/view/mobilephone/home.ashx';

export const firstPage = asked.get('open') ?? homePage;
