/**
 * Gives the English text for captions, hints and questions that are written in Chinese. The
 * Chinese text itself is the key, so a key has to match its text character by character, including
 * the width of its punctuation: some questions end in ？ and others in a plain ?. Where a value
 * ends in a space, as in `Not below `, a text that is joined to it stays apart. 物料名称 and 物料编号 are
 * also keys in material-loading.ts, with the same English.
 */
export const english = {
  保存并继续分配: 'Save and go on',
  请按两侧快捷键或者中间键扫码分配: 'Scan with the keys at the sides or in the middle',
  '请先扫描派工单码/返工单码': 'Scan a work order first',
  '请先添加派工单/返工单和工序': 'Add a work order and a process first',
  '支持扫派工单码、返工单码、工序码、执行工序码、任务码、序列号码、周转码、批号码、结果码、设备码、人员码':
    'Scan the code of a work order, a rework order, a process, a task, a serial number, a container, a batch, a result, a machine or a worker',
  上料: 'Load materials',
  '请将框框对准【条码】进行扫描': 'Point the frame at a code',
  '请扫描派工返工单码/工序码/周转码/序列号码/批号码':
    'Scan the code of a work order, a process, a container, a serial number or a batch',
  '不可低于下限:': 'Not below ',
  '请扫派工单码、工序码或人员码': 'Scan a work order, a process or a worker',
  '便于您使用该功能扫描派工返工单码/工序码/周转码/序列号码/批号码，用于汇报信息录入':
    'To scan what you report',
  '便于您使用该功能扫描派工单码/返工单码/周转码，用于按单汇报信息录入':
    'To scan the work order that you report',
  '便于您使用该功能扫描工序码，用于工序信息录入': 'To scan the process',
  '便于您使用该功能扫描人员码，用于生产人员信息录入': 'To scan the worker',
  '便于您使用该功能扫描产品码，用于预计划明细录入': 'To scan products into the plan',
  '便于您使用该功能，用于扫描派工单/返工单/工序码/产品码': 'To scan the material that you check',
  '便于您使用该功能，用于扫描批号、序列号、出库明细码': 'To scan the material that you load',
  '便于您使用该功能，用于扫描派工单码/返工单码/工序码/执行工序码/人员码/设备码':
    'To scan what you assign, and to whom',
  '是否现在开始生产？': 'Start the production now?',
  上料失败报告: 'Materials that were not loaded',
  '存在如下异常情况，是否确定上料?': 'Something is wrong. Load the materials all the same?',
  物料名称: 'Material',
  物料编号: 'Material number',
  出库单编号: 'Stock-out number',
  执行工序: 'Process',
  描述: 'What is wrong',
  '是否仍要离开？': 'Leave all the same?',
};
