/** What a field of the packing station holds; of several with one name the last counts. Nothing when it has none. */
export function setting(name: string): string | undefined {
  let found: string | undefined;
  app.getPostDatas((dbname, value) => {
    if (dbname === name) found = String(value ?? '');
  }, 'post');
  return found;
}
