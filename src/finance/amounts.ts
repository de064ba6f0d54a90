/** An amount with a comma at each thousand. */
export function numberWithCommas(amount: string | number): string {
  const text = String(amount);
  if (!(Math.abs(Number(text)) > 999)) return text;
  const [whole = '', fraction] = text.split('.');
  return whole.replace(/\B(?=(?:\d{3})+$)/g, ',') + (fraction ? `.${fraction}` : '');
}
