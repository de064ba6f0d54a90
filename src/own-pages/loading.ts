/**
 * A part of a page that has to be loaded. The host shows that the page waits, and the user is told of a failure; what
 * is left is to show that something is missing, and to try again.
 */
export class Loading {
  isWaiting = false;
  hasFailed = false;
  private work?: () => Promise<unknown>;
  private count = 0;

  /** Does the work, and keeps it for another try. Of several, the last one begun counts. Never rejects. */
  async run(work: () => Promise<unknown>): Promise<void> {
    const mine = (this.count += 1);
    this.work = work;
    this.isWaiting = true;
    this.hasFailed = false;
    const failed = await work().then(
      () => false,
      (failure: unknown) => {
        console.warn(failure);
        return true;
      },
    );
    if (this.count !== mine) return;
    this.isWaiting = false;
    this.hasFailed = failed;
  }

  async retry(): Promise<void> {
    if (this.work) await this.run(this.work);
  }
}
