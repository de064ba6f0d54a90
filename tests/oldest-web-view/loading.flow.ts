import { loses, oldestWalks, scan, sees, tap } from '../harness/both-phones.ts';

const folder = 'sysn/view/produce/pages';

oldestWalks([
  [
    'fields whose script was lost, once it is asked for again',
    '',
    loses('*/file-control*'),
    tap('示例'),
    sees('加载失败，点击重试'),
    loses(),
    tap('加载失败，点击重试'),
    sees('上传附件'),
  ],
  [
    'a check of materials',
    `${folder}/Material/MobileMaterialCheck.ashx`,
    sees('待核验'),
    scan('PG00001'),
    sees('三相异步电动机 × 50'),
    scan('2006800000019'),
    'M8×40',
  ],
  [
    'loaded material, and what is left in the workshop',
    `${folder}/MaterialUse/MobileMaterialUseEdit.ashx`,
    sees('轴承'),
    scan('2006800000071'),
    sees('深沟球轴承'),
    '紧固件',
    sees('暂无数据'),
    '+车间余料',
    '弹簧垫圈',
    '选好了',
    'PHYX-10003B',
  ],
  ['vehicles that are given back', 'sysn/view/office/car/ReturnCarMobileAdd.ashx', '车辆2'],
]);
