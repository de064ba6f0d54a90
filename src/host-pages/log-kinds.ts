/** What is particular to calls and to messages where they are imported from the phone's log. */
import { stored } from '@/shell/native';
import type { LogEntry, LogKind } from './phone-log';

export interface Call extends LogEntry {
  /** Seconds. */
  duration: number | string;
}

/** By the host's word for them: the number that the server knows, and the picture. */
const callTypes: Record<string, { status: number; picture: string } | undefined> = {
  打入: { status: 1, picture: 'hr_icon' },
  打出: { status: 2, picture: 'hc_icon' },
  未接: { status: 3, picture: 'wj_icon' },
};
const OTHER_CALL = 4;

export const calls: LogKind<Call> = {
  title: '通话记录',
  action: 'callLog',
  noEntries: '该号码暂无通话记录!',
  noneTicked: '请选择要导入的通话记录',
  importedKey: 'CalllogID',
  uploadKey: 'sys.info.uploadcallurl',
  datum: 'calldata',
  cmdkey: 'saveCallInfo',
  listed: (entries, isImported) => entries.filter((entry) => !isImported(entry)),
  face: ({ type, duration }) => ({ type, duration: `${duration}秒`, picture: callTypes[type]?.picture }),
  record: ({ number, type, duration }, begin) => ({
    phone: number,
    status: String(callTypes[type]?.status ?? OTHER_CALL),
    time: String(duration),
    begin,
    path: '',
    size: 0,
    sn: stored('info.config.sn'),
  }),
};

export interface Message extends LogEntry {
  /** Missing in messages that were sent. */
  protocol?: string | null;
  body: string;
}

const messageTypes: Record<string, string | undefined> = { 1: '接收', 2: '发出' };
const MOST_MESSAGES = 100;

export const messages: LogKind<Message> = {
  title: '短信记录',
  action: 'smsLog',
  noEntries: '该手机号码暂无短信记录!',
  noneTicked: '请选择要导入的短信记录',
  importedKey: 'SmslogID',
  uploadKey: 'sys.info.uploadsmsurl',
  datum: 'sms',
  listed: (entries) => entries.slice(0, MOST_MESSAGES),
  face: ({ type, body }) => ({ type: messageTypes[type] ?? '', body }),
  record: ({ body, type, number, protocol }, date) => ({
    content: body,
    type,
    phone: number,
    date,
    protocol: String(protocol ?? ''),
  }),
};
