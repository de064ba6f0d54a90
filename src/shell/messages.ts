/**
 * Messages between pages. Each page runs in a web view of its own; they notify each other through fifty slots
 * in the local storage that they share. Every page polls the slots and hands each new message to the one
 * handler that it registered for its name.
 */
import { parseJson } from './json';

declare global {
  interface AppMembers {
    /** Sends a message to every open page, this one included. */
    sendMessage(msgid: string, data?: unknown): void;
    /** Registers the handler of a name; the first one stays for the life of the page. */
    addMessageEvent<T = unknown>(msgid: string, fun: (data: T) => void): void;
    MessagePoll: MessagePoll;
  }
}

interface MessagePoll {
  /** The newest send time that this page has handled. */
  LastVisit: number;
  Runing: 0 | 1;
  __evmsgfunStruct: { msgid: string; fun: (data: never) => void }[];
  /** The registered names in lower case: a long list registers thousands. */
  names: Set<string>;
  TimerHank?: ReturnType<typeof setInterval>;
  TryRecSystemMessage(): void;
  onPostMessage(msgid: string, slot: number): void;
}

const SLOTS = 50;
const LIVES_FOR = 4000;
const IDLE_AFTER = 30000;
const POLL_EVERY = 300;

const key = {
  id: (slot: number) => `__sendMessage_MessageId${slot}`,
  data: (slot: number) => `__sendMessage_PostData${slot}`,
  time: (slot: number) => `__sendMessage_SenderTime${slot}`,
  highest: '__sendMessage_MaxSafeCount',
  lastSent: '__sendMessage_LastSendTime',
};

const read = (name: string) => Number(localStorage.getItem(name) ?? 0);

function clear(slot: number): void {
  for (const name of [key.id, key.data, key.time]) localStorage.removeItem(name(slot));
}

/** The slot for a new message, and the highest one that is in use then. */
function chooseSlot(now: number): { slot: number; highest: number } {
  const times: number[] = [];
  for (let slot = 0; slot < SLOTS; slot++) {
    const time = read(key.time(slot));
    const live = time > 0 && time + LIVES_FOR >= now;
    if (time > 0 && !live) clear(slot);
    times.push(live ? time : 0);
  }
  let highest = SLOTS - 1;
  while (highest >= 0 && !times[highest]) highest--;
  if (highest < SLOTS - 1) return { slot: highest + 1, highest: highest + 1 };
  const free = times.indexOf(0);
  return { slot: free >= 0 ? free : times.indexOf(Math.min(...times)), highest };
}

function sendMessage(msgid: string, data?: unknown): void {
  // Receivers take what is newer than the last message they saw, so no two may share a time.
  const now = Math.max(Date.now(), read(key.lastSent) + 1);
  const { slot, highest } = chooseSlot(now);
  localStorage.setItem(key.id(slot), msgid);
  localStorage.setItem(key.data(slot), JSON.stringify(data ?? null));
  localStorage.setItem(key.time(slot), String(now));
  localStorage.setItem(key.highest, String(highest));
  localStorage.setItem(key.lastSent, String(now));
}

function addMessageEvent(msgid: string, fun: (data: never) => void): void {
  const { __evmsgfunStruct, names } = app.MessagePoll;
  if (!msgid || names.has(msgid.toLowerCase())) return;
  names.add(msgid.toLowerCase());
  __evmsgfunStruct.push({ msgid, fun });
}

/** Messages to a page that is still opening, and would miss them. */
interface Waiting {
  msgid: string;
  messages: unknown[];
}

const WAITING = '__sendMessage_Waiting';

const keepWaiting = (waiting: Waiting) => localStorage.setItem(WAITING, JSON.stringify(waiting));

function waitingFor(msgid: string): Waiting | undefined {
  const waiting = parseJson<Waiting>(localStorage.getItem(WAITING));
  return waiting?.msgid === msgid ? waiting : undefined;
}

/** Opens a line to a page that is about to open: it misses nothing that is sent on it. There is one line at a time. */
export function lineToNewPage(msgid: string): (data: unknown) => void {
  keepWaiting({ msgid, messages: [] });
  return (data) => {
    app.sendMessage(msgid, data);
    const waiting = waitingFor(msgid);
    if (waiting) keepWaiting({ msgid, messages: [...waiting.messages, data] });
  };
}

/** Takes what comes on such a line. What was sent before comes first, as soon as the page has started. */
export function takeLine<T>(msgid: string, take: (data: T) => void): void {
  // What the queue still holds has been kept, too.
  app.MessagePoll.TryRecSystemMessage();
  app.addMessageEvent(msgid, take);
  const waiting = waitingFor(msgid);
  if (!waiting) return;
  localStorage.removeItem(WAITING);
  for (const message of waiting.messages) setTimeout(take, 0, message as T);
}

/** The number of slots to look at; an idle queue is emptied first. */
function slotsInUse(): number {
  const highest = localStorage.getItem(key.highest);
  const count = highest === null ? 0 : Number(highest) + 1;
  const lastSent = localStorage.getItem(key.lastSent);
  if (lastSent === null || Number(lastSent) + IDLE_AFTER >= Date.now()) return count;
  for (let slot = 0; slot < count; slot++) clear(slot);
  localStorage.removeItem(key.highest);
  localStorage.removeItem(key.lastSent);
  return 0;
}

/** The poll, its timer not yet started. */
export function createMessagePoll(): MessagePoll {
  return {
    // Everything sent from now on, in this very millisecond too.
    LastVisit: Math.max(Date.now() - 1, read(key.lastSent)),
    Runing: 0,
    __evmsgfunStruct: [],
    names: new Set(),

    TryRecSystemMessage() {
      if (this.Runing) return;
      this.Runing = 1;
      try {
        const since = this.LastVisit;
        const count = slotsInUse();
        for (let slot = 0; slot < count; slot++) {
          const time = read(key.time(slot));
          if (time <= since) continue;
          this.LastVisit = Math.max(this.LastVisit, time);
          this.onPostMessage((localStorage.getItem(key.id(slot)) ?? '').toLowerCase(), slot);
        }
      } finally {
        this.Runing = 0;
      }
    },

    onPostMessage(msgid, slot) {
      const handler = this.__evmsgfunStruct.find((entry) => entry.msgid.toLowerCase() === msgid);
      try {
        handler?.fun((parseJson(localStorage.getItem(key.data(slot))) ?? null) as never);
      } catch (error) {
        ui.toast(error);
      }
    },
  };
}

const takeMessages = () => app.MessagePoll.TryRecSystemMessage();

export function startMessagePoll(poll: MessagePoll): void {
  poll.TimerHank = setInterval(() => poll.TryRecSystemMessage(), POLL_EVERY);
  // A web view that tells of the other pages' changes needn't wait for the timer: a scanned code shows at once.
  window.addEventListener('storage', (change) => {
    if (change.key === key.lastSent) poll.TryRecSystemMessage();
  });
  // What was chosen on a page that has just closed belongs to what the next tap saves.
  window.addEventListener('click', takeMessages, true);
}

export const messageMembers = { sendMessage, addMessageEvent } satisfies Partial<AppMembers>;
