/** For so long a key waits for the page. After that it could hit what the operator no longer means. */
const PATIENCE_MS = 2000;

interface WaitingKey {
  /** How many screen keys came before it. */
  count: number;
  act(): void;
  tellDropped(): void;
  timer: ReturnType<typeof setTimeout>;
}

/**
 * The screen keys that the page has not answered yet. Only the page knows which screens are chosen then, so a key that
 * works on those waits for the answers to all screen keys before it, and for no later one.
 */
export class UnansweredScreenKeys {
  private sent = 0;
  private answered = 0;
  private waiting: readonly WaitingKey[] = [];

  note(): void {
    this.sent++;
  }

  /**
   * Takes the answer to the oldest key. The page sends its choice of screens before. All that waits behind a key which was
   * dropped is meant for other screens.
   */
  takeAnswer(isDropped: boolean): void {
    this.answered++;
    const due = this.waiting.filter(({ count }) => isDropped || count <= this.answered);
    this.waiting = this.waiting.filter((one) => !due.includes(one));
    for (const { act, tellDropped, timer } of due) {
      clearTimeout(timer);
      if (isDropped) tellDropped();
      else act();
    }
  }

  /** Acts now, or as soon as the screen keys before have been answered. A key that waits too long is dropped. */
  afterAll(act: () => void, tellDropped: () => void): void {
    if (this.answered === this.sent) {
      act();
      return;
    }
    const timer = setTimeout(() => {
      this.waiting = this.waiting.filter((one) => one.timer !== timer);
      tellDropped();
    }, PATIENCE_MS);
    this.waiting = [...this.waiting, { count: this.sent, act, tellDropped, timer }];
  }
}
