/**
 * Messages between older pages. They share the slots and their times with those of the client, but lie in the host's store
 * and name their sender.
 */
import {
  addMessageEvent,
  createMessagePoll,
  type Message,
  type MessagePoll,
  type MessageStore,
  putMessage,
  startMessagePoll,
} from '@/shell/messages';
import { store, stored } from '@/shell/native';
import { currentWindow } from '@/shell/surface';
import { addMembers, app } from './surface';

declare module './surface' {
  interface OlderApp {
    sendMessage(msgid: string, data?: unknown): void;
    /** Registers the handler of a name; the first one stays for the life of the page. */
    addMessageEvent<T = unknown>(msgid: string, fun: (data: T, sender: string) => void): void;
    MessagePoll: MessagePoll;
  }
}

const keys = {
  msgid: '__sendMessage_MessageId',
  data: '__sendMessage_PostData',
  sender: '__sendMessage_SenderId',
} satisfies Record<keyof Message, string>;
const members = Object.entries(keys) as [keyof Message, string][];

/** Whether a page of the client has filled the slot since. */
const isForeign = (slot: number) => localStorage.getItem(keys.msgid + slot) !== null;

const windowName = () => currentWindow()?.id ?? '';

const hostStore: MessageStore = {
  first: 1,
  read(slot) {
    if (isForeign(slot)) return { msgid: '', data: null, sender: '' };
    const [msgid, data, sender] = members.map(([, key]) => stored(key + slot));
    return { msgid: msgid ?? '', data: data ?? null, sender: sender ?? '' };
  },
  write(slot, message) {
    for (const [member, key] of members) {
      localStorage.removeItem(key + slot);
      store(key + slot, message[member] ?? '');
    }
  },
  clear(slot) {
    for (const [, key] of members) {
      localStorage.removeItem(key + slot);
      window.host?.storage.removeItem(key + slot);
    }
  },
  replaces(slot, name) {
    const { msgid, sender } = this.read(slot);
    return msgid === name && sender === windowName();
  },
  fail(error) {
    // The page's error handler gets it, and the messages behind it are delivered.
    setTimeout(() => {
      throw error;
    });
  },
};

function createPoll(): MessagePoll {
  const poll = createMessagePoll(hostStore);
  const { TryRecSystemMessage, onPostMessage } = poll;
  return Object.assign(poll, {
    TryRecSystemMessage() {
      if (windowName()) TryRecSystemMessage.call(poll);
    },
    onPostMessage(msgid: string, slot: number) {
      if (!msgid) return;
      console.log(`窗口【${windowName()}】 收到了消息【${msgid}】`);
      onPostMessage.call(poll, msgid, slot);
    },
  });
}

export function installMessages(): void {
  addMembers(app, {
    sendMessage(msgid, data) {
      if (!window.host) return;
      const sender = windowName();
      const slot = putMessage(msgid, data, hostStore, sender);
      console.log(
        `窗口【${sender}】发送了消息【${msgid}】, 分配到队列【${slot}】 【消息数据】=${JSON.stringify(data)}`,
      );
    },
    addMessageEvent<T>(msgid: string, fun: (data: T, sender: string) => void) {
      addMessageEvent(msgid, (data: never, sender = '') => {
        console.log(`窗口【${windowName()}】开始处理【${msgid.toLowerCase()}】消息`);
        fun(data, sender);
      });
    },
    MessagePoll: createPoll(),
  });
  startMessagePoll(app.MessagePoll);
}
