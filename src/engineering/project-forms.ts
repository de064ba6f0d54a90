/** Forms of projects, each with what it has beside others. */
import type { AmountColumns } from '@/editor/bottom-totals';
import type { DetailList } from '@/document/detail-list';
import { type CardStyles, cardStyles, linesNamed, scriptedCards } from '@/editor/card-lists';
import { EditorPage } from '@/editor/editor-page';
import type { Group } from '@/shell/page-document';

export class ProjectForm extends EditorPage {
  override amountColumns(): AmountColumns {
    return { quantity: 'num1', price: 'price1', amount: 'money2' };
  }
}

/** Work is accepted, or looked at for its safety. */
export class SiteInspection extends EditorPage {
  override cardStyles: CardStyles = {
    ...cardStyles,
    QualityAcceptanceList: scriptedCards,
    SecurityCheckList: scriptedCards,
  };

  override linesIn(groups: Group[] = [], list: DetailList) {
    return linesNamed(this, groups, list);
  }
}
