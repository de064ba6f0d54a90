/** The documents for which material can be requested: several are chosen, and go to the form as one. */
import type { ListCard } from '@/cards/card';
import { listScript } from '@/cards/list-script';
import { cellContent } from '@/document/cells';
import { answerOpener } from '@/frame/picker-answer';
import type { ListPage } from '@/list/list-page';
import { t } from '@/shell/language';

const page = () => window.newApp as ListPage;

/** A card whose cells hold those of all chosen ones. */
function merge([first, ...others]: ListCard[]): ListCard {
  const { sourceData } = first!;
  const row = sourceData.row.map((cell, place) =>
    [cell, ...others.map((card) => card.sourceData.row[place])]
      .map((one) => cellContent(one).value ?? '')
      .join(),
  );
  return { ...first!, cbModel: 'listCb', sourceData: { ...sourceData, row } };
}

async function answer(): Promise<void> {
  const { list, cbName } = page();
  const chosen = list.filter(({ checked }) => checked);
  if (chosen.length) return answerOpener(cbName, merge(chosen));
  const kind = await ui.confirm(t('您未选择待领料单据，确定要保存吗？'), {
    title: t('温馨提示'),
    btns: [t('取消'), t('确认')],
  });
  if (kind === 'cancel') return undefined;
  const nothing = list[0] && { cbModel: 'listCb', sourceData: { cols: list[0].sourceData.cols, row: [] } };
  return answerOpener(cbName, nothing ?? {});
}

listScript({
  hooks: {
    showMultiSelect: () => void (page().isMultiSelect = true),
    multiClick: () => void answer(),
  },
});
