/** What a package needs before it is saved, and what the server may ask for then. */
import { formCommand, opensSheet, runBottomButton, type SaveRules } from '@/editor/saving';
import type { BottomButton } from '@/frame/bottom-bar';
import type { ReplyStep } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { maySave } from '@/shell/save-check';
import { isProductPack } from './settings';
import type { PackingStation } from './station';

const station = () => window.newApp as PackingStation;

/** The page stays open for the next package, or closes once this one is printed. */
const isSaved: ReplyStep = ({ script, document, command }) => {
  if (!script.includes(t('保存成功'))) return;
  const goesOn = command.button.title === t('保存并继续');
  station().needClose = !goesOn;
  if (goesOn) window.dealPageData(document.body!.callback!);
  // Lists that are open asked for their rows while the package was being saved.
  app.sendMessage('onRefreshMessage');
};

/** A script that comes with a sheet runs, too; but who approves is chosen first. */
const opensSheetFirst: ReplyStep = async (reply) => {
  const outcome = await opensSheet(reply);
  return reply.script && !station().showSpLayer ? undefined : outcome;
};

const FOREIGN_SERIALS = '打包序列号不在入库申请序列号内';

/** Serial numbers that the bill doesn't have: it may give up its own. */
const asksAboutSerials: ReplyStep = ({ text, command }) => {
  if (!text.includes(FOREIGN_SERIALS)) return undefined;
  void station().askAboutSerials(command.button as BottomButton);
  return 'ends';
};

const packageRules: SaveRules = {
  command(page, button) {
    const isUnticked = page.isEditModel && !page.selectDi.length;
    if (isUnticked) ui.toast(t('请选择入库明细'));
    if (isUnticked || !maySave()) return undefined;
    if (page.detailList.length) {
      return { ...formCommand(button, 'SysBillSave'), options: { expectedText: FOREIGN_SERIALS } };
    }
    ui.toast(t(isProductPack() ? '请至少添加一条包装明细' : '请至少添加一条子级包装！'));
    return undefined;
  },
  notice: 'onRefreshMessage',
  steps: [
    consentEnds,
    nothingCame,
    asksInPage,
    opensSheetFirst,
    isSaved,
    runsScript,
    asksAboutSerials,
    opensPage,
  ],
};

let onItsWay = Promise.resolve();

/** What is scanned while a package is being saved belongs to the next one, for which the station is cleared first. */
export const packageIsSaved = (): Promise<void> => onItsWay;

export async function savePackage(page: PackingStation, button: BottomButton): Promise<void> {
  let end: (() => void) | undefined;
  function command(...given: Parameters<SaveRules['command']>) {
    const posted = packageRules.command(...given);
    if (posted) onItsWay = new Promise((resolve) => (end = resolve));
    return posted;
  }
  try {
    await runBottomButton(page, button, { ...packageRules, command });
  } finally {
    end?.();
  }
}
