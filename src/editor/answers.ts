/**
 * Pages that a form has opened answer it with messages whose names several forms share. While one form lies over
 * another, an answer is for the one that has asked last.
 */
export class Answers {
  private readonly form = `${Date.now()}.${Math.random()}`;
  private asking = this.form;
  private readonly message: string;

  constructor(subject: string) {
    this.message = `${subject}_asked`;
    app.addMessageEvent<string>(this.message, (form) => {
      this.asking = form;
    });
  }

  /** The form opens a page that will answer. */
  expect(): void {
    this.asking = this.form;
    app.sendMessage(this.message, this.form);
  }

  get areMine(): boolean {
    return this.asking === this.form;
  }
}
