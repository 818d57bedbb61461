/**
 * The screen keys that the page has not answered yet. Only the page knows which screens are chosen then, so a key that
 * works on those waits for the answers to all screen keys before it, and for no later one.
 */
export class UnansweredScreenKeys {
  private sent = 0;
  private answered = 0;
  private waiting: readonly { count: number; act(): void }[] = [];

  note(): void {
    this.sent++;
  }

  /** Takes the answer to the oldest key. The page sends its choice of screens before. */
  takeAnswer(): void {
    this.answered++;
    const due = this.waiting.filter(({ count }) => count <= this.answered);
    this.waiting = this.waiting.filter((one) => !due.includes(one));
    for (const { act } of due) act();
  }

  /** Acts now, or as soon as the screen keys before have been answered. */
  afterAll(act: () => void): void {
    if (this.answered === this.sent) act();
    else this.waiting = [...this.waiting, { count: this.sent, act }];
  }
}
