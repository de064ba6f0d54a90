/** Opens the list from which goods, or packages, are chosen for the package. */
import { refreshEnvelope, valuesToStore } from '@/document/lines-refresh';
import { form } from '@/editor/editor-script';
import { openPicker } from '@/editor/row-adding';
import { postForDocument, scanTask } from '@/editor/scan-posts';
import { holdTaps, isBusy } from '@/frame/commands';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { setting } from './settings';
import type { StationKind } from './station-kinds';

/** The place of the key of a line in its row. */
const KEY = 3;

const query = (values: Record<string, unknown>) =>
  Object.entries(values)
    .map(([name, value]) => `${name}=${addressValue(value)}`)
    .join('&');

export async function openGoods(
  { folder, canForbidMixing }: StationKind,
  isFull: () => boolean,
): Promise<void> {
  if (isBusy()) return;
  const what = query({
    pid: setting('BillTitle'),
    packUnit: setting('packUnit'),
    IsProductPack: setting('IsProductPack'),
  });
  const page = `sysn/uview/stock/Pages/${folder}/ChooseProduct.ashx?${what}`;
  // The list works on the lines that the server knows, so it learns them first.
  const tell = () =>
    postForDocument(window.getvirurl(`../../../../../${page}`), refreshEnvelope(valuesToStore()));
  // The user has been told of a failure by then.
  if (!(await holdTaps(() => scanTask(tell).catch(() => undefined))) || isFull()) return;
  const { details, cbName } = form();
  const ChooseIds = details.rows.map((row) => row[KEY] ?? '').join();
  await openPicker({
    url: `${applicationRoot()}${page}&${query({ ChooseIds })}`,
    envelope: window.getParams(Bill.NetVerGetBillListCBParams()),
    answers: query({ selectProCb: cbName, ...(canForbidMixing && { kuinPackMix: setting('KuinPackMix') }) }),
  });
}
