/** A report of work, to read: each process that several people have done leads to how they share its wages. */
import { plainCell } from '@/document/cells';
import { cellNamed } from '@/document/field-cards';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { openAddress } from '@/frame/server-links';
import { addressValue } from '@/shell/addresses';
import type { PrivateScript } from '@/shell/private-script';
import { currentWindow } from '@/shell/surface';

function openWageShare(tapped: HTMLElement): Promise<void> | undefined {
  const { position } = tapped.closest<HTMLElement>('[data-position]')?.dataset ?? {};
  const list = fieldNamed(fieldsOf(window.newApp?.bill?.groups), 'ProcessInfoLvw')?.listview;
  const row = list?.rows[Number(position)];
  if (!list || !row) return undefined;
  const cell = (name: string) => addressValue(plainCell(cellNamed(list, row, name)));
  const [folder] = window.getvirurl(currentWindow()?.url).split(/ProcessReportDetail_Mobile\.ashx/i);
  const query = `flag=${cell('WageShareRole_Flag')}&wsRole=${cell('WageShareRole')}&isDetail=1&view=details`;
  return openAddress(`${folder}ProcessReportWageShareRole_Mobile.ashx?${query}`);
}

export const reportDetails = (): PrivateScript<DetailHooks> => ({
  taps: { gotoWageSharePage: openWageShare },
});
