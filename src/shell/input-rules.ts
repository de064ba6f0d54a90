/** Patterns that typed texts must match as a whole. */

declare global {
  interface Window {
    Reg: Record<'phone' | 'mobile' | 'zip' | 'url' | 'qq' | 'email', string>;
  }
}

/**
 * A hyphen and digits, as the "-99" in "010-12345678-99"; it may be absent.
 */
const extension = '(?:-\\d+)?';

const phones = [
  `0[12]\\d-?\\d{8}${extension}`,
  `0[3-9]\\d{2}-?\\d{7,8}${extension}`,
  `0085[23]-?\\d{8}${extension}`,
  '\\d{7,8}',
  '400[1678]\\d{6}',
  '800\\d{7}',
  '10000|10086|10001|110|120|119|114|199|122|95588|95533|95599|95566',
];

/**
 * The group around the phone alternatives makes ^ and $ hold for every one of them. Only qq also
 * accepts an empty text.
 */
export const Reg: Window['Reg'] = {
  phone: `^(?:${phones.join('|')})$`,
  mobile: '^1(?:[346789]\\d|5[0-35-9])\\d{8}$',
  zip: '^\\d{6}$',
  url: '^https?://[A-Za-z0-9_-]+\\.[A-Za-z0-9]+[^<>"]*$',
  qq: '^(?:[1-9]\\d{4,9})?$',
  email: '^[A-Za-z0-9._+\\u4E00-\\u9FA5-]+@[A-Za-z0-9_-]+(?:\\.[A-Za-z0-9_-]+)+$',
};
