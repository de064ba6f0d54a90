/** Finished work is reported: each process is a card with its quantities. */
import type { RowSet } from '@/document/default-hooks';
import { completeChange } from '@/document/form-changes';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { Act, callbackOf, fieldEvent } from '@/document/questions';
import { addEmptyRow } from '@/editor/empty-row';
import { rowSetCommand, takeRowSet } from '@/editor/row-sets';
import { previewTap } from '@/frame/previews';
import { addressValue } from '@/shell/addresses';
import { split, tryLiteral } from '@/shell/literals';
import { stored } from '@/shell/native';
import type { Field, PageDocument } from '@/shell/page-document';
import { processPage } from './process-page';
import { innerFields, toolsHook, toolsState } from '@/production/report-tools';

/** What a change of these fields is called when the server is asked for the working time. */
const DATE = 'OnExecDateChange2';
const QUANTITY = 'OnExecNumChange2';
const changes: Record<string, string | undefined> = {
  ExecDate: DATE,
  ExecDateBegin: DATE,
  hgNum: QUANTITY,
  fgNum: QUANTITY,
  bfNum: QUANTITY,
};

/** The value that a script sets first of all; nothing else of it concerns the report. */
function workingTimeIn(script = ''): unknown {
  for (const statement of split(script, ';')) {
    const [, value] = /^\s*(?:var\s+)?__js_v_vr2\s*=([^]*)$/.exec(statement) ?? [];
    if (value !== undefined) return tryLiteral(value);
  }
  return undefined;
}

/** How often the time was asked for, and which of these questions has set it last. */
let asked = 0;
let known = 0;

function askWorkingTime(field?: Field): void {
  const event = field?.dbname ? changes[field.dbname] : QUANTITY;
  if (!event) return;
  const turn = (asked += 1);
  // An answer without a time takes nothing from the one before, so each question stands alone.
  // Nor does it keep the user from what is tapped next.
  const options = { loadingAnim: 0, unguarded: true } as const;
  const question = { ...fieldEvent(event), event: `Wtime ${turn}`, options, asksAgain: 'never' } as const;
  const take = (answer: PageDocument | string) => {
    const time = workingTimeIn(callbackOf(answer)?.scripttext);
    if (isEmpty(time) || turn < known) return;
    known = turn;
    for (const field of innerFields('Wtime')) field.text = field.value = time as string;
  };
  const act = new Act(question, take);
  void completeChange('Wtime', () => act.ask());
}

/** Serial numbers that are on the form can't be picked again. */
function withoutChosen(url: string): string {
  const cells = form().detailList.flatMap(({ details }) => details);
  const chosen = cells.filter(({ dbname, value }) => dbname === 'OriSeralNumber' && !isEmpty(value));
  return `${url}&afv_notexistsids=${chosen.map(({ value }) => addressValue(value)).join(',')}`;
}

export function processReport(): EditorScript {
  app.addMessageEvent<RowSet | null>('listViewAddRows', (rows) => takeRowSet(rows));
  return {
    form: processPage,
    hooks: {
      gongxuchange: () => addEmptyRow('OnAddRowClick'),
      sumDateData: askWorkingTime,
      LoadZdyInfo() {
        if (stored('systemos') !== 'HarmonyOS') document.addEventListener('click', previewTap, true);
      },
      ...toolsHook(toolsState),
      getJumpXLHurl: withoutChosen,
    },
    commands: rowSetCommand(),
  };
}
