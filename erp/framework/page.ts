import { randomBytes } from 'node:crypto';
import type { ListView, PageDocument } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';

/** What a service answers that is no page: data, or what is wrong. */
export interface ServiceAnswer {
  data?: unknown;
  /** The same, where the service writes it so. */
  Data?: unknown;
  list?: unknown[];
  /** People who have read something, and those who haven't. */
  ReadList?: unknown[];
  UnReadList?: unknown[];
  message?: string;
  /** 200 for what has been done, and in words what hasn't. */
  Code?: number;
  Msg?: string;
  Message?: string;
}

/** What a server page answers: a page document, the bare list that a list page asked for, a list of records, or a text. */
export type Answer = PageDocument | ListView | ServiceAnswer | object[] | string;
export type Page = (request: PageRequest) => Answer;
/** Pages by their path below the application's root. */
export type Pages = Record<string, Page>;

export interface Session {
  id: string;
  /** What this user has open, by the sign that each form carries. */
  forms: Map<string, unknown>;
  /** Questions that wait for an answer, by their one-time sign. */
  questions: Map<string, string>;
  /** The language in which the user last asked for something. */
  isChinese: boolean;
}

/** What the client posts to a server page. */
export interface Envelope {
  model?: string;
  action?: string;
  cmdkey?: string;
  cmdtxt?: string;
  session?: string | null;
  datas?: { id: string; val?: unknown }[];
}

export class PageRequest {
  private readonly values: Map<string | undefined, unknown>;

  constructor(
    readonly company: Company,
    readonly session: Session,
    /** The page's path below the application's root. */
    readonly path: string,
    readonly query: URLSearchParams,
    private readonly envelope: Envelope,
  ) {
    this.values = new Map(envelope.datas?.map(({ id, val }) => [id, val]));
  }

  /** What the client asks for beyond the page itself: a command key or a message id; empty for the page. */
  get command(): string {
    const message = this.text('__msgid') || this.text('__msgId');
    return (
      this.envelope.cmdkey || message || this.query.get('__msgid') || this.query.get('__sys_msgid') || ''
    );
  }

  /** The event of a field callback, or the name of a tool button. */
  get event(): string {
    return this.envelope.cmdtxt || this.text('__billbackevent');
  }

  has(name: string): boolean {
    return this.values.has(name);
  }

  /** A posted value; empty and absent ones are the same to the client. */
  text(name?: string): string {
    const value = this.values.get(name);
    return value === undefined || value === null ? '' : String(value).trim();
  }

  number(name: string): number {
    return Number(this.text(name));
  }

  /** The record whose number stands in the page's address. */
  named<Named extends { id: number }>(records: readonly Named[], name = 'ord'): Named | undefined {
    const id = Number(this.query.get(name));
    return records.find((record) => record.id === id);
  }

  /** A posted value that is JSON text. Some services get a single one, without a name. */
  json<T>(name?: string): T | undefined {
    try {
      return JSON.parse(this.text(name)) as T;
    } catch {
      return undefined;
    }
  }

  /** The client's address of something below the application's root. */
  address(path: string): string {
    return (this.text('ClientHostUrl') || '/erp/').replace(/\/*$/, '/') + path;
  }

  /**
   * Goes on only with the user's consent: the first time the client is told to ask, and to post the same
   * again with the answer.
   */
  confirm(question: string): void {
    const { questions } = this.session;
    for (const [sign, asked] of questions) {
      const reply = this.text(`sysbreakscriptitem_${sign}`);
      if (asked !== question || !reply) continue;
      questions.delete(sign);
      return reply === '1' ? undefined : refuse('操作已取消');
    }
    const sign = randomBytes(16).toString('hex');
    questions.set(sign, question);
    throw new Question(sign, question);
  }
}

/** Ends a request with a message to the user; nothing has changed. */
export class Refusal extends Error {}

/** Ends a request with a question to the user. */
export class Question extends Error {
  constructor(
    readonly sign: string,
    question: string,
  ) {
    super(question);
  }
}

export function refuse(message: string): never {
  throw new Refusal(message);
}
