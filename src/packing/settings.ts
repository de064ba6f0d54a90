/** What the document of the packing station says of how it works. */
import { fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';

/** What a field of the packing station holds; of several with one name the last counts. Nothing when it has none. */
export function setting(name: string): string | undefined {
  let found: string | undefined;
  // Over the camera there is no form, only the document of the station.
  if (!window.newApp) {
    const fields = fieldsOf(windowDocument()?.body.bill?.groups).filter(({ dbname }) => dbname === name);
    return fields.length ? String(fields.pop()!.value ?? '') : undefined;
  }
  app.getPostDatas((dbname, value) => {
    if (dbname === name) found = String(value ?? '');
  }, 'post');
  return found;
}

/** Products go into the package; otherwise packages do. */
export const isProductPack = (): boolean => setting('IsProductPack') === '1';

/** What the package is for. Lines that were asked for before it changed don't belong here. */
export const purpose = (): string => `${setting('BillTitle')} ${setting('IsProductPack')}`;

/** Each package gets its label as soon as it is saved. */
export const isInPackAutoPrint = (): boolean => setting('InPackAutoPrint') === '1';

export const isStation = (title: '入库打包台' | '出库打包台'): boolean =>
  window.newApp?.topbar?.topbarTitle === t(title);

/** Goods that come in may be packed only as their bill has them. */
export const isKuinPackNumCanUpdate = (): boolean =>
  isStation('出库打包台') || isSet(setting('KuinPackNumCanUpdate'));
