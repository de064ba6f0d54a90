/** What text fields offer besides typing. */
import { storedHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { callService } from '@/shell/native';
import { pinyinOf } from '@/shell/pinyin';
import { openServerPage } from '@/shell/server-pages';
import { formFields } from './form';
import { findLater } from './present-fields';
import { startScan } from './scan-action';
import type { TextControl } from './text-control';

export type TextAction = (field: TextControl) => unknown;

/** An action with a button of its own. */
export interface SideAction {
  title: string;
  icon: string;
  run: TextAction;
}

/** The host's address chooser. A form also has fields for where the address lies. */
export function chooseAddress(field: TextControl): void {
  const find = findLater(field);
  callService<string>('ServiceManager', 'customerAddress', [field.datas.title ?? ''], (answer) => {
    const place = parseJson<{ address?: string; lat?: number; lng?: number }>(answer);
    if (!place?.address) return ui.toast(t('获取位置出错，请重新选择'));
    const chosen = find();
    if (!chosen) return undefined;
    chosen.set(place.address);
    const [lat, lng] = [String(place.lat ?? ''), String(place.lng ?? '')];
    Object.assign(chosen.datas, { lat, lng });
    for (const other of formFields()) {
      if (other.id === 'lat' || other.dbname === 'Latitude') other.value = lat;
      if (other.id === 'lng' || other.dbname === 'Longitude') other.value = lng;
    }
    return undefined;
  });
}

/** The phone's address book. */
export function chooseContact(field: TextControl): void {
  const find = findLater(field);
  callService<string>('ServiceManager', 'GotoChoseContacts', [], (answer) => {
    const contact = parseJson<{ userName: string; phoneNumber: string }>(answer);
    const chosen = contact && find();
    if (!chosen) return;
    chosen.set(contact.userName);
    chosen.emit('listcallback', { Receiver: contact.userName, Mobile: contact.phoneNumber });
  });
}

const askPinyin = latest();

function takePinyin(pinyin: string): void {
  for (const field of formFields()) {
    if ((field.id || field.dbname) === 'pym') field.value = field.text = pinyin;
  }
}

/** The form's code for a name follows the name. */
export function fillPinyin({ datas }: TextControl): void {
  // Without the dictionary the code can be typed.
  askPinyin(pinyinOf(String(datas.value)), takePinyin).catch(() => {});
}

/** Opens the document behind the subject of a purchase. */
export async function openSubject({ datas }: TextControl): Promise<void> {
  await openServerPage(storedHostUrl() + (datas.jumpurl ?? ''), window.getParams({}));
}

/** The page's private script scans packages, and deals with what it reads. */
export const scanPackage = ({ datas }: TextControl) => startScan({ datas, scanEvent: '' }, datas.unit);

export async function scanExpressOrder(field: TextControl): Promise<void> {
  const find = findLater(field);
  const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'bill', 'init');
  const document = await postWithoutAsking(window.getvirurl('../ExpressOrderScan.ashx'), envelope).catch(
    () => undefined,
  );
  if (typeof document === 'object') window.LoadBillScanfBox(document, (code) => find()?.set(code));
}
