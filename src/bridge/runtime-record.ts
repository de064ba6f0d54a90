/** What the runtime says about itself. Pages compare only `version` and `appid`. */
import type { RuntimeRecord } from './runtime';

export const createRuntimeRecord = (version: string): RuntimeRecord => ({
  version,
  innerVersion: '1.9.9.81503',
  versionCode: 130604,
  appid: 'Android',
  arguments: '',
  launcher: 'default',
  channel: '',
  origin: 'default',
  startupTime: '1667446669291',
  launchLoadedTime: 'null',
  processId: '7827',
});
