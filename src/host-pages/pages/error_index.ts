import { showPlainPage, words } from '@/host-pages/plain-page';

showPlainPage('请求失败', words('p', '页面访问错误'), [
  ['点击刷新页面', () => window.quorvelWeb?.refreshPage()],
]);
