/**
 * Gives the English for the Chinese texts of stocktaking as plain pairs. The keys must match the
 * shown texts character for character, punctuation included, or they find no translation.
 */
export const english = {
  未盘点: 'To be counted',
  已盘点: 'Counted',
  盘点主题: 'Subject',
  盘点类型: 'Type',
  盘点仓库: 'Warehouse',
  账面数量: 'In the books',
  '存在未盘点产品，请全部盘点后结束': 'Some products are still to be counted',
  实盘数量不能大于账面数量: 'There can be no more than the books say',
  '切换盘点仓库将会清空盘点明细信息，确定要切换吗？': 'Another warehouse begins the count anew. Change it?',
  '切换盘点类型将会清空盘点明细信息，确定要切换吗？': 'Another type begins the count anew. Change it?',
  盘点单: 'Counts',
  自动筛选: 'By a filter',
  手动选择: 'By hand',
  '产品仓库信息不允许为空!': ' has no warehouse yet',
  '盘点时间早于当前时间，锁库不生效，是否继续保存？':
    'The count should have begun: nothing will be locked. Save it?',
};
