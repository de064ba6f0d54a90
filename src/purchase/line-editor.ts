/** The page on which a line of an order, or of a request for goods, is edited. */
import { eventName } from '@/document/field-callback';
import type { EditorScript } from '@/editor/editor-script';
import { type LineKind, LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';
import type { Field } from '@/shell/page-document';
import { lineOfOrder } from './line-chain';

export function lineEditor(kind: LineKind): EditorScript {
  const calculation = new LineCalculation(kind);
  return {
    ...calculation.calls,
    hooks: {
      ...rounding,
      handleFieldFormul: (field) => calculation.change(field),
      ...(kind === lineOfOrder && {
        /** Choices concern this page alone. */
        listCallback(_page: unknown, choice: unknown) {
          if (eventName(choice as Field)?.includes('client:')) calculation.change(choice as Field);
        },
      }),
    },
  };
}
