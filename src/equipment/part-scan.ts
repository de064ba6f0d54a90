/** Scans the parts of a machine into its repair. The page over the camera shows what the server has to say of a code. */
import { fieldsOf } from '@/document/form-fields';
import { changePath, storedHostUrl } from '@/shell/addresses';
import type { Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { closeOpenersCamera } from '@/shell/scanning';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Where the server for equipment answers. */
const equipmentServer = () =>
  `${changePath(storedHostUrl(), (path) => path.replace('sysa', ''))}extrasys/mesb`;

/** The machine that the form below is about. */
function machine(): unknown {
  const base = windowDocument()?.body.bill?.groups?.filter(({ dbname }) => dbname === 'base');
  const fields = fieldsOf(base).filter(({ dbname }) => dbname === 'equipmentId');
  return fields.pop()?.value ?? '';
}

export async function scanPart(code: string): Promise<void> {
  if (!code) return;
  const { model, action } = windowDocument()?.body ?? {};
  const url = `${equipmentServer()}/appEquipment/structureScan?id=${machine()}&num=${code}`;
  type Found = { body?: { data?: string | Cell[] } } | undefined;
  // The user has been told of a request that failed.
  const answer = await post<Found>(url, window.getParams(null, model, action)).catch(() => undefined);
  if (!answer?.body) return;
  const { data } = answer.body;
  if (typeof data === 'string' && data.includes('ui.toast')) return void runServerScript(data);
  app.sendMessage('mesSelectProduct', data);
  closeOpenersCamera();
  currentWindow()?.close();
}
