/** For so long a key waits for the page. After that it could hit what the operator no longer means. */
const PATIENCE_MS = 2000;

/** For so long the page is asked whether somebody has clicked on a screen. A page that is busy for longer keeps no key back. */
const LONGEST_QUESTION_MS = 1000;

interface WaitingKey {
  pressedAtMs: number;
  /** How many answers of the page it waits for. */
  count: number;
  act(): void;
  tellDropped(): void;
  timer: ReturnType<typeof setTimeout>;
}

/**
 * The screen keys that the page has not answered yet. Only the page knows which screens are chosen then, so a key that
 * works on those waits for the answers to all screen keys before it, and for no later one. Where the operator also clicks
 * on screens, the page is asked before each such key, since it may be too busy yet to follow a click.
 */
export class UnansweredScreenKeys {
  private sent = 0;
  private answered = 0;
  /** How many answers there will be when the last screen key has its own. */
  private lastKey = 0;
  private waiting: readonly WaitingKey[] = [];
  /** Whether the operator has clicked on screens. One who works at the desk alone need not wait for the page. */
  hasClicks = false;

  constructor(private readonly askPage: () => void) {}

  note(): void {
    this.lastKey = ++this.sent;
  }

  /**
   * Takes the answer to the oldest key or question. The page sends its choice of screens before. Where a later click has
   * overtaken that, whatever was pressed before the click is meant for other screens.
   */
  takeAnswer(overtakenAtMs = 0): void {
    this.answered++;
    const isOvertaken = ({ pressedAtMs }: WaitingKey) => pressedAtMs < overtakenAtMs;
    const due = this.waiting.filter((one) => isOvertaken(one) || one.count <= this.answered);
    this.waiting = this.waiting.filter((one) => !due.includes(one));
    for (const one of due) {
      clearTimeout(one.timer);
      if (isOvertaken(one)) one.tellDropped();
      else one.act();
    }
  }

  /** Acts now, or as soon as the page has answered. A key that waits too long for the screen keys before it is dropped. */
  afterAll(act: () => void, tellDropped: () => void): void {
    const isBehindKeys = this.answered < this.lastKey;
    if (this.hasClicks) {
      this.askPage();
      this.sent++;
    }
    if (this.answered === this.sent) {
      act();
      return;
    }
    const end = () => {
      this.waiting = this.waiting.filter((one) => one.timer !== timer);
      if (isBehindKeys) tellDropped();
      else act();
    };
    const timer = setTimeout(end, isBehindKeys ? PATIENCE_MS : LONGEST_QUESTION_MS);
    this.waiting = [...this.waiting, { pressedAtMs: Date.now(), count: this.sent, act, tellDropped, timer }];
  }
}
