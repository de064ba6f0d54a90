/** What is posted of a scanned code: as a rule with the values of the page's bill. */
const SCAN = 'sys.global.pagescanfcallback';

export function codeEnvelope(
  code: string,
  more: Record<string, string> = {},
  values = Bill.NetVerGetBillCBParams(),
): string {
  values
    .set('__srcdbname', 'sys_global_pages')
    .set('__currcodetext', code)
    .set('__cmdtag', '__sys_global_pagescanfcallback')
    .set('__msgid', SCAN);
  for (const name of Object.keys(more)) values.set(name, more[name]);
  return window.getParams(values, 'Bill', 'init', SCAN);
}
