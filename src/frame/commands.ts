/**
 * Commands that pages post, and what their answers lead to.
 *
 * An answer can be many things: a question, a script, a sheet, a notice, a new page. Every control that posts
 * commands has its own ordered list of steps, each of which looks for one of them. `reply-steps.ts` has those
 * that several controls share. A question that none of them asks is asked before they look.
 */
import { completeChanges, completeForm, isIncomplete } from '@/document/form-changes';
import { withLinesAsPosted } from '@/document/posted-lines';
import { formIsSaved } from '@/document/saved';
import { isReplaced } from '@/document/seen-choices';
import { isRead } from '@/fields/leave-input';
import { postWithoutAsking } from '@/shell/consent';
import { questionsAreAnswered } from '@/shell/dialogs';
import { holdPage, holdToEnd, isLeaving } from '@/shell/leaving';
import type { BillLayer, MessageRecord, PageDocument, ToolButton } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import { readsAsSuccess, type RequestOptions } from '@/shell/requests';
import { isClosing } from '@/shell/refresh';
import { currentWindow, windowDocument } from '@/shell/surface';
import { askAtOnce, askThemselves } from './server-questions';

export interface Command {
  url: string;
  /** The text of the request envelope. */
  envelope: string;
  /** The same without the user's consent, where the server has asked a question. */
  unasked?: string;
  /** What was tapped. */
  button: ToolButton;
  /** Changes the lines of a form that isn't posted before the answer is there. */
  changesForm?: boolean;
  /** Asked before anything is posted; the command goes no further unless it gives true. */
  mayGo?: () => Promise<boolean>;
  options?: RequestOptions;
}

/** What has become of a command. */
export class Reply {
  constructor(
    readonly command: Command,
    /**
     * Text when the server asks a question. Missing when the request failed, which the user has been told, or
     * when the answer was a script, which has been run.
     */
    readonly answer?: PageDocument | string,
    /** The request has failed on its way, so it can be made again. */
    readonly isLost = false,
    /** What the server has said instead, where it refuses. */
    readonly refusal?: unknown,
  ) {}

  get text(): string {
    return typeof this.answer === 'string' ? this.answer : '';
  }
  get document(): Partial<PageDocument> {
    return typeof this.answer === 'object' ? this.answer : {};
  }
  /** The script that ends a command. */
  get script(): string {
    return this.document.body?.callback?.scripttext ?? '';
  }
  /** The sheets that the user has to fill in before the command ends. */
  get layers(): BillLayer[] {
    return this.document.body?.callback?.newbill?.layers ?? [];
  }
  get message(): MessageRecord | undefined {
    return this.document.body?.message;
  }
}

/** After a step, either the next one looks at the reply, or none ("ends"), or only the list's "last". */
export type Outcome = 'ends' | 'last' | void;
export type ReplyStep = (reply: Reply) => Outcome | Promise<Outcome>;

export { expectClose } from '@/shell/refresh';

let running = 0;
/** How many of these change the form. */
let changing = 0;
const waiting: (() => void)[] = [];

/**
 * Whether taps on commands have to wait: one is on its way, or has ended and the page is about to close. So
 * nothing is posted twice, however slow the server is.
 */
export const isBusy = () => running > 0 || isClosing();

/** The same for taps that post the form. One that comes while a line is being deleted counts: the form waits for that. */
export const ignoresSaves = () => running > changing || isClosing();

/** Does something during which no other tap counts. */
export async function holdTaps<T>(work: () => Promise<T> | T): Promise<T> {
  running += 1;
  try {
    return await work();
  } finally {
    running -= 1;
    // Whoever waits looks again a little later: a command goes out as soon as its form is complete.
    if (!running) for (const go of waiting.splice(0)) setTimeout(go);
  }
}

/** Does what was tapped, unless something else is on its way: a second tap does nothing. */
export const onTap = <T>(work: () => Promise<T>): Promise<T> | void =>
  isBusy() ? undefined : holdTaps(work);

/**
 * The same for what works on the lines of a form. Like a save, it waits for a line that is being deleted; the server may have
 * something to ask about that, and nothing is to cover it.
 */
export async function onceDeleted<T>(work: () => Promise<T>): Promise<T | void> {
  if (ignoresSaves()) return undefined;
  // Whatever else is on its way has ended this tap by now.
  const isDeleting = isBusy();
  return holdTaps(async () => (!isDeleting || (await completeChanges()) ? work() : undefined));
}

/**
 * Posts the form once the server has completed what was changed: during the call where nothing is open. What keeps it back
 * ends the command, and so does a number that only this tap has cut to its limit. Who goes back meanwhile stays, since what
 * was tapped is yet to come.
 */
export async function whenComplete<T>(postForm: () => T, end?: () => void): Promise<Awaited<T> | void> {
  if (!isRead()) return end?.();
  const isReady = !isIncomplete() && !isReplaced();
  if (!isReady && !(await holdToEnd(holdTaps(completeForm)))) return end?.();
  return await postForm();
}

/** Whether the page may post what it holds: no command is on its way, and the form is complete. */
export const mayPost = async (): Promise<boolean> =>
  !ignoresSaves() && Boolean(await whenComplete(() => true));

/**
 * Posts a command and takes its answer through the steps. The post goes out during the call, so the envelope
 * holds what the page held then. The steps also follow a failure, to end what belongs to the command.
 */
export const runCommand = (command: Command, steps: ReplyStep[]): Promise<void> =>
  withLinesAsPosted(() => followCommand(command, steps));

let lastSave: Promise<unknown> = Promise.resolve();
/** Waits until it is known what has become of a save that is on its way. */
export const saveHasEnded = () => lastSave;

/**
 * Waits for the end of all that was tapped, also of a save whose form isn't complete yet, or about which the user is being
 * asked.
 */
export async function tapsHaveEnded(): Promise<void> {
  if (running) await new Promise<void>((done) => void waiting.push(done));
  await saveHasEnded();
  await questionsAreAnswered();
  if (running) await tapsHaveEnded();
}

async function followCommand(command: Command, steps: ReplyStep[]): Promise<void> {
  const change = command.changesForm ? 1 : 0;
  const reply = holdTaps(async () => {
    changing += change;
    const reply = await replyTo(command);
    changing -= change;
    if (savesForm(reply)) await formIsSaved();
    return reply;
  });
  const done = reply.then((reply) => followReply(reply, steps));
  if (isSave(command)) {
    lastSave = done.catch(() => {});
    void holdPage(whenSaved(reply, done));
  }
  await done;
}

/** Some forms are saved without a command key; but their button has one. */
const isSave = ({ envelope, button }: Command) =>
  button.cmdkey === 'bill.dosave' || /"cmdkey":"[\w.]*save"/i.test(envelope);

/** Who goes back before the form is saved stays when it isn't: else all that was entered would be lost. */
async function whenSaved(reply: Promise<Reply>, done: Promise<void>): Promise<void> {
  if (!savesForm(await reply)) throw new Error('The form is not saved');
  await done;
  if (isLeaving()) renewOthers();
}

/** Whether the server has saved the form: it asks for nothing more, and says nothing against it, as texts do. */
function savesForm({ command, answer, layers, script }: Reply): boolean {
  if (typeof answer !== 'object' || layers.length) return false;
  const isDone = !script || script.includes('ui.close(') || readsAsSuccess(script);
  return isDone && isSave(command);
}

async function replyTo(command: Command): Promise<Reply> {
  const { url, envelope, mayGo, options } = command;
  const page = currentWindow();
  try {
    if (mayGo && !(await mayGo())) return new Reply(command);
    page?.addEventListener('close', renewOthers);
    const answer = await postWithoutAsking<PageDocument | string>(url, envelope, options);
    page?.removeEventListener('close', renewOthers);
    return new Reply(command, answer);
  } catch (failure) {
    const isLost = failure instanceof Error;
    if (!isLost) page?.removeEventListener('close', renewOthers);
    return new Reply(command, undefined, isLost, isLost ? undefined : failure);
  }
}

/**
 * The page closes before an answer has come, or after a request that failed on its way. The server may have done
 * what was asked, so the other pages look for themselves.
 */
export function renewOthers(): void {
  app.sendMessage('onRefreshMessage');
  tellOpener();
}

/** The form that opened this page waits for what it changes. */
export function tellOpener(): void {
  const { editCbName } = windowDocument() ?? {};
  if (editCbName) app.sendMessage(editCbName);
}

async function followReply(reply: Reply, steps: ReplyStep[]): Promise<void> {
  if (isQuestion(reply.text) && !askThemselves(steps)) {
    const agreed = await holdTaps(() => askAtOnce(reply));
    return agreed && runCommand(agreed, steps);
  }
  for (const step of steps) {
    const outcome = await step(reply);
    if (outcome === 'ends') return;
    if (outcome === 'last') {
      await steps[steps.length - 1]!(reply);
      return;
    }
  }
}
