/** What the test pages command: permissions to ask for, and functions of the phone. */
import ChoiceSheet from './components/ChoiceSheet.vue';
import { INVALID_ACTION, type Page } from './page.ts';
import { contacts } from './phone-book.ts';
import { ask, tell } from './screens.ts';

const permissions: Record<string, string | undefined> = {
  contactPermission: '联系人',
  openCamera: '相机',
  openLocation: '位置信息',
  filePermission: '文件',
  smsPermission: '短信',
  speechPermission: '麦克风',
};

const DENIED = -1;

/**
 * Each way through ends in one `answerCommand` with the given `id`, so the page isn't left waiting
 * once the user has chosen.
 */
export async function carryOut(page: Page, command: string, args: unknown[], id?: string): Promise<void> {
  const wanted = permissions[command];
  if (wanted) {
    const options = ['允许', '拒绝'].map((title) => ({ title, value: title }));
    // Closing the sheet without a choice rejects the promise, which counts as a refusal.
    const answer = await ask(ChoiceSheet, { title: `允许使用${wanted}？`, options }).catch(() => '拒绝');
    if (answer === '允许') page.answerCommand(id, 'success', `${wanted}权限已开启`);
    else page.answerCommand(id, 'fail', DENIED);
  } else if (command === 'saveContactPerson') {
    const [userName, phoneNumber] = args as [string, string];
    // Kept in the phone's own list; no permission is asked for at this point.
    contacts.push({ userName, phoneNumber });
    page.answerCommand(id, 'success', '联系人已保存');
  } else {
    // Unknown commands are shown to the user and still answered, as failed.
    tell(`手机命令 ${command}`);
    page.answerCommand(id, 'fail', INVALID_ACTION);
  }
}
