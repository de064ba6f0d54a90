import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const folder = 'sysn/view/sales/pages/EngineeringProjects/';

flow('a safety check is looked at and audited from its card', async ({ phone }) => {
  await phone.start({ open: `${folder}Construction/SecurityCheckList.ashx` });
  await phone.tap('查看');
  await phone.sees('安全检查详情');
  await phone.goBack();
  await phone.tap(phone.card('待审批').getByText('审核', { exact: true }));
  await phone.sees('处理后不能再修改，是否继续？');
  await phone.tap('确定');
  await phone.isTold('审核成功');
});

flow('the user may think better of a site that was surveyed before', async ({ phone }) => {
  await phone.start({ open: `${folder}Explore/ExploreAdd.ashx` });
  const project = phone.field('工程项目');
  for (const [answer, shown] of [
    ['取消', '请选择'],
    ['确定', '青麓仓库输送线改造'],
  ] as const) {
    await phone.tap(project);
    await phone.tap(phone.page.getByText('青麓仓库输送线改造').last());
    await phone.sees('该项目已勘察过，是否再次勘察？');
    await phone.tap(answer);
    await project.getByText(shown).waitFor();
  }
});

flow('material for a project is ticked with its task, or by itself', async ({ phone }) => {
  const { page } = phone;
  const ticked = page.getByRole('checkbox', { checked: true });
  await phone.start({ open: `${folder}Project/Mobile/GetMaterialSelect.ashx` });
  await phone.tap('基础施工');
  await until(async () => (await ticked.count()) === 4);
  await phone.tap('项目材料');
  await phone.sees('YX-10001');
  await phone.tap('六角法兰面螺母');
  await until(async () => (await ticked.count()) === 1);
});
