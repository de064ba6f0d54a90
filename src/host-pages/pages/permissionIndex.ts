import { installNativeCommands } from '@/host-pages/native-commands';
import { showPlainPage, words } from '@/host-pages/plain-page';

const TITLE = '权限申请页';

const native = installNativeCommands();
showPlainPage(TITLE, words('h1', TITLE), [
  ['相机权限', native.OpenCamera],
  ['定位权限', native.LocationPermission],
  ['联系人权限', native.ContactPermission],
  ['保存联系人', native.saveContactPerson],
  ['文件权限', native.FilePermission],
  ['短信权限', native.SMSPermission],
  ['语音权限', native.SpeechPermission],
]).append(document.createElement('textarea'));
