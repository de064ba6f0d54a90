/** The page on which a line of an order, or of a request for goods, is edited. */
import { eventName } from '@/document/field-callback';
import type { EditorScript } from '@/editor/editor-script';
import { type LineKind, LineSums } from '@/editor/line-sums';
import type { Field } from '@/shell/page-document';
import { lineOfOrder } from './line-chain';

export function lineEditor(kind: LineKind): EditorScript {
  const sums = new LineSums(kind);
  return {
    ...sums.calls,
    hooks: {
      handleFieldFormul: (field) => sums.change(field),
      ...(kind === lineOfOrder && {
        /** Choices concern this page alone. */
        listCallback(_page: unknown, choice: unknown) {
          if (eventName(choice as Field)?.includes('client:')) sums.change(choice as Field);
        },
      }),
    },
  };
}
