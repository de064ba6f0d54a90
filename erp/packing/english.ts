/**
 * Maps Chinese texts of the packing pages to English ones. The whole Chinese text is the key, so a
 * caption or message that is reworded on a page needs the same change here. Keys with punctuation
 * are quoted, since they are no valid identifiers.
 */
export const english = {
  包装码: 'Package code',
  产品数量: 'Quantity of goods',
  该包装码已被使用: 'This package code is in use',
  请选择入库单: 'Choose what comes in',
  请选择出库单: 'Choose what goes out',
  请选择入库包装单位: 'Choose what it is packed into',
  请选择出库包装单位: 'Choose what the goods are packed into',
  '请至少添加一条子级包装！': 'Add at least one package!',
  '切换作业类型将清空打包区数据，是否确定？': 'With another job, the package is emptied. Go on?',
  '切换入库单将清空打包区数据，是否继续？':
    'With another bill of what comes in, the package is emptied. Go on?',
  '切换出库单将清空打包区数据，是否继续？':
    'With another bill of what goes out, the package is emptied. Go on?',
  '打包序列号不在入库申请序列号内，继续操作将清空当前入库申请明细的序列号，是否确认？':
    'The application lacks packed serial numbers. Going on clears those that its line has. Go on?',
  名称: 'name',
  入库包装: 'Packages coming in',
  出库包装: 'Packages going out',
  包装明细: 'Packed lines',
  打包信息: 'Packing',
  包装单位: 'Kind of package',
  该包装不存在: 'There is no such package',
};
