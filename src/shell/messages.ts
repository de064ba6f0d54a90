/**
 * Messages between pages. Each page runs in a web view of its own; they notify each other through fifty slots
 * in the local storage that they share. Every page polls the slots and hands each new message to the one
 * handler that it registered for its name.
 */
import { parseJson } from './json';
import { writeShared } from './page-storage';

declare global {
  interface AppMembers {
    /** Sends a message to every open page, this one included. */
    sendMessage(msgid: string, data?: unknown): void;
    /** Registers the handler of a name; the first one stays for the life of the page. */
    addMessageEvent<T = unknown>(msgid: string, fun: (data: T) => void): void;
    MessagePoll: MessagePoll;
  }
}

export interface MessagePoll {
  /** The newest send time that this page has handled. */
  LastVisit: number;
  Runing: 0 | 1;
  __evmsgfunStruct: { msgid: string; fun: (data: never, sender?: string) => void }[];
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

/** What is no number counts as missing. */
const read = (name: string) => Number(localStorage.getItem(name)) || 0;

export interface Message {
  msgid: string;
  /** JSON text. */
  data: string | null;
  /** The name of the web view that sent it; pages of this client don't say. */
  sender?: string;
}

/**
 * Where messages lie. The slots and their times are common to all pages; older pages of the host keep the messages
 * themselves elsewhere.
 */
export interface MessageStore {
  /** The slot that an empty queue fills first. */
  first: number;
  read(slot: number): Message;
  write(slot: number, message: Message): void;
  clear(slot: number): void;
  /** Whether a new message takes the place of the one in a slot. */
  replaces(slot: number, msgid: string): boolean;
  /** A handler has failed. */
  fail(error: unknown): void;
}

const ownStore: MessageStore = {
  first: 0,
  read: (slot) => ({
    msgid: localStorage.getItem(key.id(slot)) ?? '',
    data: localStorage.getItem(key.data(slot)),
  }),
  write(slot, { msgid, data }) {
    localStorage.setItem(key.id(slot), msgid);
    localStorage.setItem(key.data(slot), data!);
  },
  clear(slot) {
    localStorage.removeItem(key.id(slot));
    localStorage.removeItem(key.data(slot));
  },
  replaces: () => false,
  fail: (error) => ui.toast(error),
};

function clear(slot: number, store: MessageStore): void {
  store.clear(slot);
  localStorage.removeItem(key.time(slot));
}

/** The slot for a new message, and the highest one that is in use then. */
function chooseSlot(now: number, msgid: string, store: MessageStore): { slot: number; highest: number } {
  const times: number[] = [];
  for (let slot = 0; slot < SLOTS; slot++) {
    const time = read(key.time(slot));
    const live = time > 0 && time + LIVES_FOR >= now && !store.replaces(slot, msgid);
    if (time > 0 && !live) clear(slot, store);
    times.push(live ? time : 0);
  }
  let highest = SLOTS - 1;
  while (highest >= 0 && !times[highest]) highest--;
  if (highest < SLOTS - 1) {
    const slot = Math.max(highest + 1, store.first);
    return { slot, highest: slot };
  }
  const free = times.indexOf(0);
  return { slot: free >= 0 ? free : times.indexOf(Math.min(...times)), highest };
}

/** Puts a message into the queue, and gives its slot. */
export function putMessage(msgid: string, data: unknown, store: MessageStore, sender?: string): number {
  // Receivers take what is newer than the last message they saw, so no two may share a time.
  const now = Math.max(Date.now(), read(key.lastSent) + 1);
  const { slot, highest } = chooseSlot(now, msgid, store);
  writeShared(() => {
    store.write(slot, { msgid, data: JSON.stringify(data ?? null), sender });
    localStorage.setItem(key.time(slot), String(now));
    localStorage.setItem(key.highest, String(highest));
    localStorage.setItem(key.lastSent, String(now));
  });
  return slot;
}

const sendMessage = (msgid: string, data?: unknown): void => void putMessage(msgid, data, ownStore);

export function addMessageEvent(msgid: string, fun: (data: never, sender?: string) => void): void {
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

const keepWaiting = (waiting: Waiting) =>
  writeShared(() => localStorage.setItem(WAITING, JSON.stringify(waiting)));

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
function slotsInUse(store: MessageStore): number {
  const highest = localStorage.getItem(key.highest);
  const count = highest === null ? 0 : Number(highest) + 1;
  const lastSent = read(key.lastSent);
  if (!lastSent || lastSent + IDLE_AFTER >= Date.now()) return count;
  for (let slot = 0; slot < count; slot++) clear(slot, store);
  localStorage.removeItem(key.highest);
  localStorage.removeItem(key.lastSent);
  return 0;
}

/** The poll, its timer not yet started. */
export function createMessagePoll(store = ownStore): MessagePoll {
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
        const count = slotsInUse(store);
        for (let slot = 0; slot < count; slot++) {
          const time = read(key.time(slot));
          if (time <= since) continue;
          this.LastVisit = Math.max(this.LastVisit, time);
          this.onPostMessage(store.read(slot).msgid.toLowerCase(), slot);
        }
      } finally {
        this.Runing = 0;
      }
    },

    onPostMessage(msgid, slot) {
      const handler = this.__evmsgfunStruct.find((entry) => entry.msgid.toLowerCase() === msgid);
      if (!handler) return;
      const { data, sender } = store.read(slot);
      const value = (parseJson(data) ?? null) as never;
      try {
        if (sender === undefined) handler.fun(value);
        else handler.fun(value, sender);
      } catch (error) {
        store.fail(error);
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
