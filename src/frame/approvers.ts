/** The choice of approvers that the server asks for before it ends a command. */
import type { BillValues } from '@/document/bill-values';
import { fieldNamed } from '@/document/form-fields';
import type { BillLayer, Field, ToolButton } from '@/shell/page-document';
import type { ApproverChoice } from './approver-layer';
import type { Command } from './commands';

/** The first field of the server's sheet, whose options are the approvers; or just a question. */
export interface ApproverRecord extends Field {
  /** "tips-confirm" for a question. */
  model?: string;
  /** One approver is chosen, not several. */
  isRadio?: boolean;
  commandbuttons?: ToolButton[];
  /** The command that was answered with this. With it, the layer posts the choice itself. */
  url?: string;
  params?: string;
}

declare global {
  interface PageRoot {
    layerData?: ApproverRecord;
    /** All fields of the server's sheet. */
    newApproversDatas?: Field[];
    showSpLayer?: boolean;
  }
}

interface Approvers {
  /** What the layer of approvers shows. */
  record: ApproverRecord;
  fields: Field[];
}

/** The approvers in a sheet of the server. `singleKinds` are the kinds of fields in which one is chosen. */
export function approversOf({ groups, commandbuttons }: BillLayer, singleKinds = ['selectbox']): Approvers {
  const fields = groups?.[0]?.fields ?? [];
  const [choice = {}, text] = fields;
  if (choice.uitype === 'hiddenbox') {
    const title = String(text?.value ?? '');
    return { fields, record: { model: 'tips-confirm', title, commandbuttons } };
  }
  const isRadio = singleKinds.includes(choice.uitype ?? '');
  return { fields, record: Object.assign(choice, { commandbuttons, isRadio }) };
}

/** Opens the page's layer of approvers. Given the command, the layer posts it again with the choice. */
export function showApprovers({ fields, record }: Approvers, command?: Command): void {
  const page = window.newApp;
  if (!page) return;
  page.newApproversDatas = fields;
  page.layerData = command ? Object.assign(record, { url: command.url, params: command.envelope }) : record;
  page.showSpLayer = true;
}

/** The button of the server's sheet that saves. */
export const saveButtonOf = ({ datas }: ApproverChoice): ToolButton | undefined =>
  fieldNamed(datas.commandbuttons, 'bill.dosave');

/**
 * Adds the fields of the server's sheet to what is posted, the chosen approvers among them. They belong to its button that
 * saves: without one, all fields keep their values.
 */
export function addApprovers(
  values: BillValues,
  choice: ApproverChoice,
  fields = window.newApp?.newApproversDatas ?? [],
): BillValues {
  const { selectData, datas } = choice;
  const chosen = saveButtonOf(choice) && datas.dbname;
  for (const { dbname = '', value } of fields) {
    values.set(dbname, dbname === chosen ? selectData.map(({ v }) => v).join(',') : value);
  }
  return values;
}
