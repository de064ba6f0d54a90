import { deviceId } from './device.ts';
import { direct } from './service.ts';

/** No messages are pushed to a browser; servers only want to know the device by its token. */
export const push = direct({ getClientInfo: () => deviceId() });
