/** What can be done with a phone number: call it, write to it, and take over what the phone has logged of it. */
import { t } from '@/shell/language';
import { openPage } from '@/shell/open-page';
import type { FieldOption } from '@/shell/page-document';

export interface PhoneNumber {
  number: string;
  ismobile?: boolean;
  /** Says whether the calls and messages of the number belong into the record. */
  remark?: string;
}

export interface PhoneAction extends FieldOption {
  v: 'call' | 'write' | 'calllog' | 'smslog';
}

export class PhoneLayer {
  datas: PhoneNumber = { number: '' };
  showcalllog = false;
  showsmslog = false;

  constructor(private readonly emit: (event: 'spclose') => void) {}

  creatTellayer(record: PhoneNumber): void {
    this.datas = record;
    this.showcalllog = !info.IsIOS() && /callbox=[tp]/.test(record.remark ?? '');
    this.showsmslog = this.showcalllog && Boolean(record.ismobile);
  }

  get actions(): PhoneAction[] {
    const { datas, showcalllog, showsmslog } = this;
    const all: [isOffered: boolean | undefined, v: PhoneAction['v'], n: string][] = [
      [true, 'call', '呼叫'],
      [datas.ismobile, 'write', '发送短信'],
      [showcalllog, 'calllog', '导入通话记录'],
      [showsmslog, 'smslog', '导入短信记录'],
    ];
    return all.filter(([isOffered]) => isOffered).map(([, v, n]) => ({ v, n: t(n) }));
  }

  choose(action: PhoneAction['v']): void {
    this.emit('spclose');
    const { number, remark = '' } = this.datas;
    if (action === 'call') info.tophone(number);
    else if (action === 'write') info.sendsms(number);
    else {
      openPage(`view/${action}`, {
        id: action,
        styles: { height: '100%', scrollIndicator: 'none' },
        extras: { PhoneNumber: number, Remark: remark },
      });
    }
  }
}
