/** The pinyin of a text without tones, in one word. The dictionary is large, so it is loaded at the first call. */
export async function pinyinOf(text: string): Promise<string> {
  const { pinyin } = await import('pinyin-pro');
  return pinyin(text, { toneType: 'none', separator: '', v: true, nonZh: 'consecutive' });
}

/** The first letters of a text, by which it is found in lists. */
export async function initialsOf(text: string): Promise<string> {
  const { pinyin } = await import('pinyin-pro');
  const letters = pinyin(text, { pattern: 'first', toneType: 'none', separator: '', nonZh: 'consecutive' });
  return letters.toUpperCase();
}

/** The letters under which names stand in a list, by the reading of their surnames. What is no Chinese character stands for itself. */
export async function nameInitials(names: readonly string[]): Promise<string[]> {
  const { pinyin } = await import('pinyin-pro');
  const initialOf = (name: string) =>
    pinyin(name.slice(0, 2), {
      mode: 'surname',
      surname: 'head',
      toneType: 'none',
      v: true,
      nonZh: 'consecutive',
    })
      .charAt(0)
      .toUpperCase();
  return names.map(initialOf);
}
