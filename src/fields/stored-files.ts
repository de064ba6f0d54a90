/** Where files of the servers lie. */
import { isOwnServer, withParameter } from '@/shell/addresses';
import { stored } from '@/shell/native';

/** The path of a file as it is put behind a server's address: the "~" of its server's root has gone. */
export const pathBelowRoot = (path = '') => path.replace('~', '');

/** The address with the user's session, without which a server gives out no files. No other server gets it. */
export const withSession = (address: string) =>
  address.includes('MobTaken') || !isOwnServer(address)
    ? address
    : withParameter(address, `MobTaken=${stored('session') ?? ''}`);
