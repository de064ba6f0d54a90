/** What fields read of the form in which they stand. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { DocumentHeader, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** The header of the document that the page shows: its decimal places, and where it comes from. */
export const formHeader = (): DocumentHeader => (window.newApp?.qvml ?? windowDocument())?.header ?? {};

/** The title in the page's top bar. */
export const formTitle = (): string => window.newApp?.topbar?.topbarTitle ?? '';

/** The field of a name as it stands in the form now; the first one where a name repeats. */
export const formField = (name: string): Field | undefined => fieldNamed(formFields(), name);

/** All fields of the form, in the order of the screen. */
export const formFields = (): Field[] => fieldsOf(window.newApp?.bill?.groups);
