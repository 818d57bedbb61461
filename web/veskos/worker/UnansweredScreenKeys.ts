import type { MessageId } from '../foundation/messages/lookup';
import type { WorkerEditorModel } from './modelTypes';

/** For so long a key waits for the page. After that it could hit what the operator no longer means. */
const PATIENCE_MS = 2000;

/**
 * For so long the page is asked whether somebody has clicked on a screen. A page that is busy for longer keeps no key
 * back.
 */
const LONGEST_QUESTION_MS = 1000;

/** Which screens are chosen or in view. */
export type ScreenChoice = Pick<WorkerEditorModel, 'screenEditSelectEdit' | 'viewScreenList'>;

interface WaitingKey {
  pressedAtMs: number;
  /** How many answers there are when all screen keys before it have theirs. */
  keyCount: number;
  /** How many answers of the page it waits for. */
  count: number;
  /** The choice for which it was pressed, as far as the page has told that. */
  choice: ScreenChoice;
  act(choice: ScreenChoice): void;
  tellDropped(reasonId: MessageId): void;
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
  private hasClicks = false;

  constructor(
    private readonly askPage: () => void,
    private readonly readChoice: () => ScreenChoice,
  ) {}

  note(): void {
    this.lastKey = ++this.sent;
  }

  /** Takes a click on screens. The page sends what that has chosen before. */
  noteClick(clickedAtMs: number): void {
    this.hasClicks = true;
    this.aimKeysSince(clickedAtMs);
  }

  /**
   * Takes the answer to the oldest key or question. The page sends its choice of screens before. Where a later click has
   * overtaken a screen key, that is dropped, and with it what was pressed for its screens.
   */
  takeAnswer(overtakenAtMs = 0): void {
    this.answered++;
    this.aimKeysSince(overtakenAtMs);
    const isLost = ({ pressedAtMs, keyCount }: WaitingKey) => pressedAtMs < overtakenAtMs && this.answered <= keyCount;
    this.end(this.waiting.filter(isLost), (one) => one.tellDropped('switching-out-of-date'));
    this.end(
      this.waiting.filter(({ count }) => count <= this.answered),
      (one) => one.act(one.choice),
    );
  }

  /** Acts now, or as soon as the page has answered. A key that waits too long for the screen keys before it is dropped. */
  afterAll(act: WaitingKey['act'], tellDropped: WaitingKey['tellDropped']): void {
    const keyCount = this.lastKey;
    const patienceMs = this.answered < keyCount ? PATIENCE_MS : LONGEST_QUESTION_MS;
    if (this.hasClicks) {
      this.askPage();
      this.sent++;
    }
    const choice = this.readChoice();
    if (this.answered === this.sent) {
      act(choice);
      return;
    }
    const timer = setTimeout(() => this.endUpTo(key), patienceMs);
    const key: WaitingKey = { pressedAtMs: Date.now(), keyCount, count: this.sent, choice, act, tellDropped, timer };
    this.waiting = [...this.waiting, key];
  }

  /** Lets the keys that were pressed since a moment mean what is chosen now. */
  private aimKeysSince(atMs: number): void {
    const choice = this.readChoice();
    this.waiting = this.waiting.map((one) => (one.pressedAtMs < atMs ? one : { ...one, choice }));
  }

  /** Ends the waiting of a key, and of those before it, since none may act after a later one. */
  private endUpTo({ timer }: WaitingKey): void {
    const at = this.waiting.findIndex((one) => one.timer === timer);
    this.end(this.waiting.slice(0, at + 1), (one) => {
      if (this.answered < one.keyCount) one.tellDropped('desk-key-dropped');
      else one.act(one.choice);
    });
  }

  private end(keys: readonly WaitingKey[], follow: (key: WaitingKey) => void): void {
    this.waiting = this.waiting.filter((one) => !keys.includes(one));
    for (const one of keys) {
      clearTimeout(one.timer);
      follow(one);
    }
  }
}
