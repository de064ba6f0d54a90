/** How invoices come into the folder, which tells their form by the store that all pages share. */

/** With the camera, or from the album. */
export type Capture = 0 | 1;

export const captureKey = 'ticketFromType';

export const captures = { byPicture: ['scan0', 'scan1'], byHand: 'unscan' } as const;
