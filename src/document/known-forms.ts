/** Forms that some rules concern, each recognised by its title: that of the page, or that of its bill. */
import { t } from '@/shell/language';

export const isStockOutRequest = (title?: string): boolean => title === t('出库申请');
export const isPrePurchase = (title?: string): boolean => Boolean(title?.includes(t('预购添加')));
