/** Scanning business cards: the host recognises a card, and the form that opens next is filled from it. */
import { t } from './language';
import { tryLiteral } from './literals';
import { callService, store } from './native';

/** 1 a company as customer, 2 a person as customer, 3 a customer's contact. */
export type CardKind = 1 | 2 | 3;

/** Why the camera or the album is needed; the host shows it with its permission request. */
const reasons: Record<CardKind, string> = {
  1: '便于您使用该功能扫描单位名片，用于销售人员对单位信息快速录入',
  2: '便于您使用该功能扫描个人名片，用于销售人员对个人信息快速录入',
  3: '便于您使用该功能扫描联系人名片，用于联系人信息快速录入',
};

/** Asks the host to recognise a card; calls back with its text, or with "err:" and a code. */
export function GetDataByCard(callback: (text: string) => void, kind: CardKind): void {
  const notice = { title: t('相机/相册权限说明'), msg: reasons[kind] ? t(reasons[kind]) : '' };
  callService<string>('ServiceManager', 'GetDataByCard', [JSON.stringify(notice)], callback, (code) =>
    callback(`err:${String(code)}`),
  );
}

/**
 * Keeps a recognised card for the form that `open` brings up; the router fills the form from it. When no form
 * comes, the card is dropped, so that it can't end up in the next customer's form.
 */
export async function fillFormFromCard(
  text: string | null,
  kind: CardKind,
  open: () => Promise<unknown>,
): Promise<void> {
  const result = readCard(text);
  if (!result) {
    ui.toast(t('该名片无法识别,请确认名片的清晰度和文字大小或者尝试换个角度进行拍照!'));
    return;
  }
  const scanned = { type: kind, result };
  window.ScanObject = scanned;
  store('scanCardData', JSON.stringify(scanned));
  try {
    await open();
  } finally {
    if (window.ScanObject === scanned) window.ScanObject = null;
  }
}

/** The card's lists of texts; nothing when the host has recognised none. */
function readCard(text: string | null): BusinessCard | undefined {
  // Hosts may answer nothing at all.
  if (!text || text.startsWith('err:') || JSON.stringify(text).length < 10) return undefined;
  const card = tryLiteral<BusinessCard>(text);
  return typeof card === 'object' ? card : undefined;
}
