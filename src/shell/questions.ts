/**
 * Questions of the server. Instead of doing a command it may answer a question and a sign; when the user agrees,
 * the command is posted again with that sign.
 */
import { tryLiteral } from './literals';

export interface Question {
  sign: string;
  text: string;
}

/** The answer to a question as it is posted. */
export interface Consent {
  id: string;
  value: '1' | '0';
}

const QUOTED = String.raw`\s*("(?:[^"\\]|\\[^])*"|'(?:[^'\\]|\\[^])*')`;
const SIGN = new RegExp(`breakcallbacksign\\s*=${QUOTED}`);
const QUESTION = new RegExp(`window\\.confirm\\(${QUOTED}`);

function quoted(pattern: RegExp, text: string): string {
  const [, literal = ''] = pattern.exec(text) ?? [];
  return tryLiteral<string>(literal) ?? literal.slice(1, -1);
}

/** Whether an answer is a question. */
export const isQuestion = (answer: unknown): answer is string =>
  typeof answer === 'string' && answer.includes('<ajaxscript>') && answer.includes('window.confirm');

export const readQuestion = (text: string): Question => ({
  sign: quoted(SIGN, text),
  text: quoted(QUESTION, text),
});

/** What a command carries when the user has answered its question. */
export const consentValue = ({ id, value }: Consent): [string, string] => [`sysbreakscriptitem_${id}`, value];
