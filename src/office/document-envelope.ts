import { plainEnvelope } from '@/frame/plain-envelope';

/** What documents, and the pages behind their buttons, are asked for with. */
export const documentEnvelope = () => plainEnvelope({ mainlist: '', __RealDomJSON: '' }, 'report', 'init');
