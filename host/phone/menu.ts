/** Pages of the client that hosts open from a menu of their own, since no other page leads to them. */
export const menu: { title: string; path: string }[] = [
  { title: '考勤工作台', path: 'statistic/attendance_board.html' },
  { title: '客户联系人', path: 'report/report.html' },
  { title: '意见反馈', path: 'view/advice/advice.html' },
  { title: '关于', path: 'view/about.html' },
  { title: '企业经营大盘', path: 'view/statistics/business.html' },
  { title: '经营分析', path: 'view/analysis/fx.html' },
];
