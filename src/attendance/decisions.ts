/** What was decided about an application, step by step, or about an appeal. */
import { cellContent } from '@/document/cells';
import { fieldNamed } from '@/document/form-fields';
import type { ApprovalStep } from '@/frame/StepBar.vue';
import { storedHostUrl } from '@/shell/addresses';
import type { Group } from '@/shell/page-document';
import { textOf } from './request-fields';

/**
 * The place of a decision among those shown, counted from 1.
 */
interface Decision extends ApprovalStep {
  id: number;
}

const [REFUSED, PASSED, RETURNED] = [0, 1, 2];
/** Nothing has been decided: in an application the state stands first, in an appeal who decides. */
const [APPLICATION_WAITS, APPEAL_WAITS] = [3, 4];

/**
 * The order of the tests counts: "未通过" also contains "通过", so "未" is looked for first and gives 0.
 * "通过" gives 1 and "退回" gives 2. An empty result, or a word that fits none of them, gives the
 * waiting number of the caller.
 */
function kindOf(result: string, waiting: number): number {
  const word = window.loadChineseWord(result.trim());
  if (word.includes('未')) return REFUSED;
  if (word.includes('通过')) return PASSED;
  return /[否退拒]/.test(word) ? RETURNED : waiting;
}

/**
 * An empty path stays empty, so that no address of the bare host is taken for a picture.
 */
const signature = (path: string) => path && `${storedHostUrl()}/${path}`;

export function appealDecision({ fields }: Group): Decision[] {
  const named = (name: string) => textOf(fieldNamed(fields, name));
  const handleResult = named('Result');
  return [
    {
      id: 1,
      type: kindOf(handleResult, APPEAL_WAITS),
      handleUser: named('name'),
      handleTime: '',
      handleResult,
      handleOpinion: named('DisposeRemark'),
      sign: signature(named('signid')),
    },
  ];
}

export function applicationDecisions({ fields }: Group): Decision[] {
  // The list is read from the first field, so updateUi has to drop the field approveGraph before
  // it calls this.
  const { headers = [], rows = [] } = fields[0]?.listview ?? {};
  const signed = headers.findIndex(({ dbname }) => dbname === 'signid');
  return (rows ?? []).map((row, place) => {
    // Places 0, 3, 4 and 5 count here; only the signature is found by the name of its column.
    const [handleTime, , , handleUser, handleResult = '', handleOpinion] = row.map((cell) =>
      String(cellContent(cell).text ?? ''),
    );
    const sign = signature(signed < 0 ? '' : String(cellContent(row[signed]).text ?? ''));
    const type = kindOf(handleResult, APPLICATION_WAITS);
    return { id: place + 1, type, handleUser, handleTime, handleResult, handleOpinion, sign };
  });
}
