/**
 * Gives English for Chinese texts, some of which, such as 费用分类, appear on several of the finance
 * pages.
 */
export const english = {
  请选择发票: 'Please select invoices',
  销售方: 'Seller',
  费用分类: 'Class of expense',
  差旅费: 'Travel',
  办公费: 'Office',
  元: 'yuan',
  总计: 'Total',
  小计: 'Subtotal',
  产品单价: 'Unit price',
  '请选择要删除的明细！': 'Please select what to delete',
  收款信息: 'Payment',
  '录入内容将会被清空，确定返回吗？': 'What you have entered will be lost. Go back?',
};
