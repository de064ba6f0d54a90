/** Texts in addresses, in the form that the server's pages read. */

declare global {
  var app1: typeof textEncoder;
}

export const textEncoder = {
  base64: {
    encode(text?: string | number | null): string {
      if (text === undefined || text === null || text === '') return '';
      // The pages read "%uXXXX" for what isn't a byte, as only `escape` writes it.
      return btoa(escape(String(text)).replace(/\+/g, '%2b'));
    },
  },
};
