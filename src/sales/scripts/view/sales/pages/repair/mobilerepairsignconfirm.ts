/** The form on which the customer signs for a repair. */
import { cellContent } from '@/document/cells';
import { editorScript } from '@/editor/editor-script';

editorScript({
  hooks: {
    /** A column may show several cells, such as a quantity with its unit: "@num1 @unit". */
    handleListViewFieldFormathtml({ headers, rows }, position, field) {
      const { formathtml } = field;
      if (!formathtml || formathtml.startsWith(' ') || formathtml.includes('script')) return;
      const texts = formathtml.split(' ').flatMap((reference, at) =>
        headers.flatMap(({ dbname }, place) => {
          if (dbname !== reference.replace('@', '')) return [];
          return `${at ? '  ' : ''}${cellContent(rows[position]?.[place]).text ?? ''}`;
        }),
      );
      field.value = texts.join('');
    },
  },
});
