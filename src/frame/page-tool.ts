/** A tool of the top bar whose taps the page takes itself (`doSaveCommit`), to say first what is posted. */
import type { ToolButton } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { opensPanel } from './approver-panel';
import { mayPost, type ReplyStep, runCommand } from './commands';
import { closes, nothingCame, opensPage, runsScript, tells } from './reply-steps';
import { toolCommand } from './tool-command';
import { asksForApprovers, tellsOpener } from './tool-replies';

/** Whether the form may go out, and all fields are right. */
export const isFormReady = async (): Promise<boolean> => (await mayPost()) && maySave();

/** Posts the tool with the page's values; `looks` sees the answer before anything follows from it. */
export function postPageTool(page: PageRoot, tool: ToolButton, looks: ReplyStep): Promise<void> {
  return runCommand(toolCommand(tool, {}), [
    nothingCame,
    tellsOpener,
    looks,
    runsScript,
    asksForApprovers,
    closes,
    tells,
    opensPanel(page),
    opensPage,
  ]);
}
