/**
 * Pages that a form has opened answer it with messages whose names several forms share. While a form that has asked lies
 * over another, the answers are for that one.
 */
import { pagesAbove } from '@/shell/open-page';
import { currentWindow } from '@/shell/surface';

export class Answers {
  /** The web views of the other forms that have asked since this one did. */
  private readonly others = new Set<string>();
  private readonly message: string;

  constructor(subject: string) {
    this.message = `${subject}_asked`;
    app.addMessageEvent<string>(this.message, (form) => {
      if (form !== currentWindow()?.__uuid__) this.others.add(form);
    });
  }

  /** The form opens a page that will answer. */
  expect(): void {
    this.others.clear();
    app.sendMessage(this.message, currentWindow()?.__uuid__);
  }

  get areMine(): boolean {
    return !this.others.size || !pagesAbove().some(({ __uuid__ }) => this.others.has(__uuid__));
  }

  /** Takes the messages of a name that aren't meant for another form. */
  take<T>(message: string, take: (data: T) => void): void {
    app.addMessageEvent<T>(message, (data) => {
      if (this.areMine) take(data);
    });
  }
}
