import { t } from '@/shell/language';

/** How many are ticked, in words. */
export const counted = (count: number): string => `${t('已选择')}（${count}）`;
