/** A list of projects from which one is linked to a quotation or a contract. */
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { ListCard } from './card';
import { cardCell } from './card-rows';
import type { ListPage } from './list-page';
import { answerOpener } from './picker-answer';
import { plainEnvelope } from './plain-envelope';

const services = {
  price: { page: 'price/Price.ashx', id: 'PriceID' },
  contract: { page: 'contract/ContractDetails.ashx', id: 'ContractID' },
};

/** Links the project when the server allows it, or else the user insists. Only then the opener gets the card. */
export async function linkProject(page: ListPage, card: ListCard): Promise<void> {
  const service = services[page.send2server || 'contract'];
  const url = window.getvirurl(`../../../../../../SYSN/view/sales/${service.page}`);
  const envelope = plainEnvelope({ ClientHostUrl: storedHostUrl(), __RealDomJSON: '' }, 'report');
  const link = { ChanceID: cardCell(card, 'ID'), [service.id]: page.fromId };
  try {
    const params = { __msgid: 'CanSave', silent: true, ...link };
    const doubt = doubtIn(await post<PageDocument | string>(url, envelope, { params }));
    const btns = [t('取消'), t('确定')];
    if (doubt !== undefined && (await ui.confirm(doubt, { btns })) === 'cancel') return;
    await post(url, envelope, { params: { __msgid: 'SaveContractID', ...link } });
  } catch {
    return;
  }
  answerOpener(page.cbName, card);
}

/** What the server has to say against the link; nothing when it is fine. */
function doubtIn(answer: PageDocument | string | undefined): string | undefined {
  const text = typeof answer === 'object' ? answer.body?.message?.text || answer.header?.message : answer;
  return text?.trim().toLowerCase() === 'ok' ? undefined : (text ?? '');
}
