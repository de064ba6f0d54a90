/** For tests: puts the runtime object into the page, over a host that records what it is asked. */
import { load } from './loader';
import type { BridgeAnswer, Runtime } from './runtime';

/** What synchronous calls give: by "service.action", or by method for the window service. */
type Answers = Record<string, unknown>;

export interface FakeHost {
  host: Runtime;
  answers: Answers;
  /** Service, action and argument text of every call; the synchronous ones also have the decoder reference. */
  calls: unknown[][];
  /** The arguments of the latest call. */
  sent(): unknown[];
  answer(id: unknown, answer: Partial<BridgeAnswer>): void;
}

export function loadOnFakeHost(answers: Answers = {}): FakeHost {
  const calls: unknown[][] = [];
  window.quorvelWeb = {
    getHtmlId: () => 'page-1',
    getHtmlResourceVersion: () => '10.10.0',
    refreshPage: () => {},
    openActivity: (path) => void calls.push(['openActivity', path]),
    receiveHtmlCmd: (...command) => void calls.push(command),
    execCallback: (service, args, action) => {
      calls.push([service, action, args]);
    },
    execSyncCallback(service, args, action, decoder) {
      calls.push([service, action, args, decoder]);
      const name = service === 'UI' ? JSON.parse(args)[1] : `${service}.${action}`;
      const answer = answers[name];
      return typeof answer === 'function' ? answer(...JSON.parse(args)) : (answer ?? null);
    },
  };
  load();
  calls.length = 0;
  const host = window.host as Runtime;
  return {
    host,
    answers,
    calls,
    sent: () => JSON.parse(String(calls[calls.length - 1][2])),
    answer: (id, answer) =>
      host.bridge.callbackFromNative(String(id), { status: 1, message: undefined, ...answer }),
  };
}
