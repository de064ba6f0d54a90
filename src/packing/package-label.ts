/** What follows a saved package: its label is printed, and the station is free for the next one. */
import { type Command, expectClose, type ReplyStep, runCommand } from '@/frame/commands';
import { nothingCame, runScript, tells } from '@/frame/reply-steps';
import { addressValue } from '@/shell/addresses';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import { callService } from '@/shell/native';
import { windowDocument } from '@/shell/surface';
import { isInPackAutoPrint, isProductPack } from './settings';
import type { PackingStation } from './station';

const station = () => window.newApp as PackingStation;

function end(): void {
  if (!station().needClose) return;
  expectClose();
  ui.close();
}

const prints: ReplyStep = ({ script, document }) => {
  if (!script) return undefined;
  app.sendMessage('onRefreshMessage');
  if (document.header?.pagesign?.startsWith('apptemplateprint')) runScript(script);
  end();
  return 'ends';
};

/** The package is saved, so nothing else would bring its label again. */
const asksAgain: ReplyStep = async ({ isLost, command }) => {
  if (isLost && (await agrees(t('标签没有打印成功，是否重试？')))) void print(command);
};

/** When the page says why there is no label, it stays. Who goes back meanwhile gets the label first. */
const print = (command: Command) =>
  holdPage(runCommand(command, [asksAgain, nothingCame, prints, tells, end]));

/** The server's script calls this with the kind of the label, the package, and whether its bill is packed by now. */
export function PackPrintTemplete(sort: string, ord: string | number, packComplete: unknown): void {
  if (isProductPack() && String(packComplete) === '1') station().sureSwitch();
  else station().sureSwitchNoComplete();
  if (!isInPackAutoPrint()) {
    if (station().needClose) app.RefreshPage();
    return end();
  }
  const { body } = windowDocument()!;
  const envelope = window.getParams(body.bill && Bill.NetVerGetBillCBParams(), body.model, body.action);
  const query = `?sort=${addressValue(sort)}&ord=${addressValue(ord)}`;
  const url = window.getvirurl(`../../../../../SYSN/view/comm/AppTemplatePrint.ashx${query}`);
  return void print({ url, envelope, button: {} });
}

/** Labels come out of a printer of their own. */
export function templatePrint(label: unknown): boolean {
  callService('BluetoothPrint', 'print', [label]);
  return true;
}
