/** The captions of columns, as rules for cards look for them. */
import type { Placing } from '@/cards/card-rules';
import { t } from '@/shell/language';

/** Whether a caption has a word in it, which English ones may write in small letters. */
export const captionHolds =
  (word: string) =>
  ({ item: { caption = '' } }: Placing) =>
    caption.toLowerCase().includes(t(word).toLowerCase());
