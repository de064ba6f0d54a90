/**
 * Leaving a page. What the user has done there may still be on its way to the server: the page stays until it is there.
 * Scanned codes that haven't got there are named, and the user says whether to do without them. Who goes back once more
 * leaves at once.
 */
import { takeBackKey, takePageBackKey } from './back-key';
import { agrees } from './dialogs';
import { t } from './language';
import { currentWindow } from './surface';

/** A scanned code that the server lacks. */
export interface MissedCode {
  code: string;
  /** The server has looked at it, and doesn't want it. */
  isRefused?: boolean;
}

interface Codes {
  readonly missed: MissedCode[];
  letGo(code: string): void;
}

/**
 * What comes next: the user leaves, the page has served its purpose and ends, or it is posted. Only who leaves is asked
 * about what the server has refused, too.
 */
type Step = 'leave' | 'end' | 'post';

const questions: Record<Step, string> = {
  leave: '是否仍要离开？',
  end: '是否仍要离开？',
  post: '是否仍要提交？',
};

const onWay = new Set<Promise<unknown>>();
const scanned: Codes[] = [];
let isWaiting = false;

/** How the page is left where it isn't just closed. */
let leave = (): unknown => leavePage();

export function isOnWay(): boolean {
  // The camera may have read a code that the page hasn't heard of yet.
  app.MessagePoll.TryRecSystemMessage();
  return onWay.size > 0;
}

const isHeld = (step: Step) => isOnWay() || lacksCodes(step);

const watchBackKey = () => takePageBackKey({ isOpen: () => isHeld('leave'), leave: () => leave() });

/** Keeps the page open until something is done. If it fails, the page stays, so that the user can read why. */
export function holdPage<T>(work: Promise<T>): Promise<T> {
  const end = () => void onWay.delete(work);
  onWay.add(work);
  work.then(end, end);
  watchBackKey();
  return work;
}

/**
 * The same for what ends the page itself when it is done, and tells other pages: who goes back before waits for that, and
 * stays to read what is wrong.
 */
export function holdToEnd<T>(work: Promise<T>): Promise<T> {
  holdPage(work.then(() => Promise.reject())).catch(() => {});
  return work;
}

/** Codes that the user is asked about. */
export function watchCodes(codes: Codes): void {
  scanned.push(codes);
  watchBackKey();
}

export function leaveWith(way: () => unknown): void {
  leave = way;
}

/** Codes may hold anything: nothing in them formats the question. */
const plain = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

const missedFor = (step: Step) =>
  scanned.flatMap(({ missed }) => missed).filter(({ isRefused }) => step === 'leave' || !isRefused);

export const lacksCodes = (step: Step): boolean => missedFor(step).length > 0;

/** Whether the user does without the codes that the server lacks. They are forgotten then. */
export async function doesWithoutCodes(step: Step): Promise<boolean> {
  const names = missedFor(step).map(({ code }) => code);
  if (!names.length) return true;
  const isAgreed = await agrees(`${t('扫描失败')} ${plain(names.join('、'))}\n${t(questions[step])}`);
  if (isAgreed) for (const codes of scanned) names.forEach((name) => codes.letGo(name));
  return isAgreed;
}

export const isLeaving = () => isWaiting;

/** Closes the page as soon as nothing holds it any more, or at once when the user insists. */
export async function leavePage(
  close: () => unknown = () => currentWindow()?.close(),
  step: Step = 'leave',
): Promise<void> {
  if (isWaiting || !isHeld(step)) return void close();
  isWaiting = true;
  const isFree = await isReleased(close, step).catch(() => false);
  isWaiting = false;
  if (isFree) close();
}

async function isReleased(close: () => unknown, step: Step): Promise<boolean> {
  // More may be scanned while the user is asked.
  while (isHeld(step)) {
    for (const work of onWay) await work;
    let isAsking = true;
    const answer = doesWithoutCodes(step);
    takeBackKey({ isOpen: () => isAsking, leave: close });
    const isAgreed = await answer;
    isAsking = false;
    if (!isAgreed) return false;
  }
  return true;
}
