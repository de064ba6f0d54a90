/** The page on which the user chooses frequent contacts among the staff. */
import { textOf } from '@/cards/row-cards';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import { currentWindow } from '@/shell/surface';
import { changeContact, type StaffRow } from './address-book-service';
import { StaffList } from './staff-list';

declare module '@/shell/surface' {
  interface WindowExtras {
    /** The numbers of the frequent contacts. */
    topContacts?: string[];
  }
}

const numberOf = (row: StaffRow) => textOf(row[0]);

export class FrequentContacts extends StaffList {
  topContacts: string[] = [];
  /** Those about whom the server is being told. */
  private onWay = new Set<string>();

  onPageLoad(): void {
    this.topbar.topbarTitle = document.title = t('联系人列表');
    this.topContacts = [...(currentWindow()?.topContacts ?? [])];
    void this.requestData();
  }

  isContact(row: StaffRow): boolean {
    return this.topContacts.includes(numberOf(row));
  }

  async addAction(row: StaffRow): Promise<void> {
    const number = numberOf(row);
    if (this.onWay.has(number)) return;
    this.onWay.add(number);
    try {
      await holdPage(changeContact(this.isContact(row) ? 'Delete' : 'Add', number));
    } catch (failure) {
      // The user has been told.
      return console.warn(failure);
    } finally {
      this.onWay.delete(number);
    }
    const others = this.topContacts.filter((one) => one !== number);
    this.topContacts = this.isContact(row) ? others : [...others, number];
    app.sendMessage('onTopContactsChange');
  }
}
