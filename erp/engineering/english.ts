export const english = {
  工程项目: 'Projects',
  启动成功: 'Started',
};
