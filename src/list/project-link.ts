/** A list of projects from which one is linked to a quotation or a contract. */
import { cardCell, type ListCard } from '@/cards/card';
import { holdTaps, isBusy } from '@/frame/commands';
import { isAgreed } from '@/frame/consistency';
import { answerOpener } from '@/frame/picker-answer';
import { serviceEnvelope } from '@/frame/plain-envelope';
import { postChange } from '@/shell/consent';
import { holdToEnd } from '@/shell/leaving';
import type { ListPage } from './list-page';

const services = {
  price: { page: 'price/Price.ashx', id: 'PriceID' },
  contract: { page: 'contract/ContractDetails.ashx', id: 'ContractID' },
};

/** Links the project when the server allows it, or else the user insists. Only then the opener gets the card. */
export async function linkProject(page: ListPage, card: ListCard): Promise<void> {
  const service = services[page.send2server || 'contract'];
  const url = window.getvirurl(`../../../../../../SYSN/view/sales/${service.page}`);
  const envelope = serviceEnvelope('report');
  const link = { ChanceID: cardCell(card, 'ID'), [service.id]: page.fromId };
  if (isBusy()) return;
  const linking = holdTaps(async () => {
    try {
      if (!(await isAgreed(url, envelope, { __msgid: 'CanSave', ...link }))) return false;
      await postChange(url, envelope, {
        params: { __msgid: 'SaveContractID', ...link },
        mayBeEmpty: true,
      });
      return true;
    } catch {
      return false;
    }
  });
  // Who goes back meanwhile waits for it, and stays to read what is wrong.
  if (await holdToEnd(linking)) answerOpener('send2server_event', card);
}
