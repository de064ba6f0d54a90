/** What a site worker sees of himself: who he is, and how far his tasks are. */
import { markRaw } from 'vue';
import type { Dialog } from '@/frame/message-dialog';
import { serviceEnvelope } from '@/frame/plain-envelope';
import { Loading } from '@/own-pages/loading';
import { refuseAnswer } from '@/own-pages/service';
import { postWithoutAsking } from '@/shell/consent';
import { openServerPage } from '@/shell/server-pages';
import { changePath } from '@/shell/addresses';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { stored } from '@/shell/native';
import { openPage } from '@/shell/open-page';
import type { Field, PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

/** How many tasks have a status, and the list of them. */
interface TaskCount {
  dbname: string;
  title: string;
  icon: string;
  value: string;
  /**
   * Absent until an answer names an address; goList does nothing without it.
   */
  url?: string;
}

/**
 * The value is a blank until the first answer brings a count.
 */
const count = (dbname: string, title: string, icon: string): TaskCount => ({
  dbname,
  title,
  icon,
  value: ' ',
});

const MOST = 999;

/** The host names the worker's page from the root of the application in which the home lies. */
function ownPage(path: string): string {
  const home = windowDocument()?.url || currentWindow()?.url || '';
  return changePath(home, (address) => {
    // The root is what stands before the first match: /sysa/mobilephone/Home.asp leaves /sysa/.
    // Only sysn is found in any case.
    const [root] = address.split(address.includes('mobilephone') ? 'mobilephone' : /sysn/i);
    // Just the part after the last ../ is kept, so ../../SYSN/view/My.ashx joins the root as
    // SYSN/view/My.ashx.
    return `${root}${path.split('../').pop()}`;
  });
}

export class MyLabor {
  /** The worker's page on the server. */
  url = '';
  userName = '';
  phone = '';
  taskList = [
    count('cnt1', '未开始', 'clock-o'),
    count('cnt2', '进行中', 'todo-list-o'),
    count('cnt3', '已完成', 'passed'),
  ];
  loading = new Loading();
  $refs = markRaw<{ dialog?: Dialog }>({});
  /**
   * Kept on the panel because successive calls of getData have to share it.
   */
  private ask = latest();

  /**
   * The address must be known before the first request, as getData does nothing without it.
   */
  start(): void {
    const path = stored('myurl');
    if (!path) return ui.toast(t('数据初始化失败，请退出重新登录'));
    this.url = ownPage(path);
    void this.getData();
  }

  async getData(): Promise<void> {
    if (!this.url) return;
    await this.loading.run(() => {
      const answer = postWithoutAsking(this.url, serviceEnvelope('home'), {
        loadingAnim: 0,
        unguarded: true,
      });
      return this.ask(answer, (page) => this.take(page));
    });
  }

  private take(answer: PageDocument): void {
    // An answer without groups is refused before anything is written, so the name and the counts
    // shown until then stay.
    const groups = answer.body?.bill?.groups ?? refuseAnswer(answer);
    const fieldsOf = (name: string) => groups.find(({ dbname }) => dbname === name)?.fields;
    this.dealUserInfo(fieldsOf('base') ?? []);
    this.dealTaskList(fieldsOf('todaycomplete') ?? []);
  }

  dealUserInfo(fields: Field[]): void {
    const valueOf = (name: string) => String(fields.find(({ dbname }) => dbname === name)?.defvalue ?? '');
    const mobile = valueOf('mobile');
    this.userName = valueOf('Name');
    // Without a number the text stays empty instead of showing bare asterisks; 13812345678 becomes
    // 138****5678.
    this.phone = mobile && `${mobile.slice(0, 3)}****${mobile.slice(-4)}`;
  }

  dealTaskList(fields: Field[]): void {
    for (const task of this.taskList) {
      const field = fields.find(({ dbname }) => dbname === task.dbname);
      // Set before the check for a field, so a task that is no longer counted loses its link while
      // its last value stays.
      task.url = field?.autocomplete?.barevent?.callback?.replace('url:', '');
      if (!field) continue;
      const value = String(field.defvalue ?? '');
      // An empty value counts as 0 and text that is no number compares as false, so both are shown
      // as they came. 999 stays, 1000 becomes 999+.
      task.value = Number(value) > MOST ? `${MOST}+` : value;
    }
  }

  async goList({ url }: TaskCount): Promise<void> {
    if (url) await openServerPage(window.getvirurl(url, this.url), serviceEnvelope('report'));
  }

  toAbout(): void {
    openPage('view/about', { id: 'h_about' });
  }

  /**
   * This only puts the question; the session ends in sure.
   */
  loginOut(): void {
    this.$refs.dialog?.creatDialog({
      title: '确定要退出登录吗？',
      cancelButton: true,
      cancelButtontxt: '取消',
      sureButtontxt: '确定',
    });
  }

  sure(): void {
    app.loginOut('');
  }
}
