/**
 * A server may ask something before it carries a command out. Most controls leave that to `runCommand`; some ask in a
 * way of their own, with a step that `asks` makes.
 */
import { withConsent } from '@/shell/consent';
import { isQuestion } from '@/shell/questions';
import type { Command, Reply, ReplyStep } from './commands';

const askingSteps = new WeakSet<ReplyStep>();

/** A step that asks the question of an answer. */
export function asks(ask: (answer: string, command: Command) => void): ReplyStep {
  const step: ReplyStep = ({ text, command }) => {
    if (!isQuestion(text)) return undefined;
    ask(text, command);
    return 'ends';
  };
  askingSteps.add(step);
  return step;
}

export const askThemselves = (steps: ReplyStep[]) => steps.some((step) => askingSteps.has(step));

/**
 * Asks with no dialog of the page. When the user agrees, the same values may go out again, with the sign of the question
 * and of no earlier one.
 */
export async function askAtOnce({ text, command }: Reply): Promise<Command | undefined> {
  const { unasked = command.envelope } = command;
  const envelope = await withConsent(text, unasked);
  return envelope === undefined ? undefined : { ...command, unasked, envelope };
}
