import { atEnd } from '../../api/stores/owners';
import { noteGivenUp } from '../../device/reports/reportBus';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { afterBatch } from '../../foundation/stores/changeBatch';
import { isOfEndedProject, noteProjectEnd, readPressTime } from '../../foundation/utils/readInputTime';
import { within } from '../../foundation/utils/within';
import { LONGEST_WAIT_MS } from '../../layers/actions/editsUnderWay';
import type { ScreenHold } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';

/** The turns that are not over, in the order of their presses. */
export const turnsAtom = createAtom<readonly Turn[]>('turns', []);

export const listTurns = turnsAtom.get;

/**
 * Lists what this operator has pressed before for the same screens. One preset loads at a time. A T-bar that is mid-way is
 * no request: it waits for the hand.
 */
const listOwnAhead = (guids: readonly string[], kind: ScreenHold) =>
  listTurns().filter(
    (turn) =>
      turn.isOwn &&
      !turn.isTaken &&
      turn.kind !== ScreenLoadingType.tbar &&
      ((turn.kind === ScreenLoadingType.load && kind === turn.kind) || turn.guids.some((guid) => guids.includes(guid))),
  );

/**
 * One switch, load or save, from the press until its devices have answered. Meanwhile it holds its screens: what is pressed
 * later for them waits or is refused.
 */
export class Turn {
  /** True when the screens show what was wanted. */
  readonly outcome: Promise<boolean>;
  /** True as soon as the devices have taken it, so that the next press can follow. */
  readonly taken: Promise<boolean>;
  guids: readonly string[] = [];
  ahead: readonly Turn[] = [];
  isOver = false;
  isTaken = false;
  /** Whether it has something to wait for, so that it did not leave at once. */
  isWaiting = false;
  /** The number of its request. Its reports have the same. */
  seq = 0;
  readonly pressedAtMs = readPressTime() ?? performance.now();
  private resolve = (_isDone: boolean) => {};
  private resolveTaken = (_isTaken: boolean) => {};

  constructor(
    readonly kind: ScreenHold,
    /** Whether this console has asked for it. */
    readonly isOwn = true,
    private readonly longestWaitMs = LONGEST_WAIT_MS,
  ) {
    this.outcome = new Promise((resolve) => {
      this.resolve = resolve;
    });
    this.taken = new Promise((resolve) => {
      this.resolveTaken = resolve;
    });
  }

  /** The regions in which the devices give the ids of layers to others now, or have done so since the page last had them. */
  get exchanging(): readonly RegionFlag[] {
    return [];
  }

  noteTaken(): void {
    this.isTaken = true;
    this.resolveTaken(true);
  }

  /** Holds these screens from now on. At first it also takes its place behind what was pressed before. */
  hold(guids: readonly string[]): this {
    if (this.isOver) return this;
    this.guids = [...new Set(guids)];
    if (!listTurns().includes(this)) {
      this.ahead = listOwnAhead(this.guids, this.kind);
      turnsAtom.set([...listTurns(), this]);
    }
    publishHolds();
    return this;
  }

  /** Whether it is so long after the press that nobody expects it any more. */
  get isLate(): boolean {
    return performance.now() - this.pressedAtMs > this.longestWaitMs || isOfEndedProject(this.pressedAtMs);
  }

  /**
   * Waits until all that is ahead is over, and this work too. False when one of the screens does not show what was wanted
   * last. Gives nothing when that takes too long.
   */
  async comes(work?: Promise<unknown>): Promise<boolean | undefined> {
    const outcomes = Promise.all(this.ahead.map(({ taken }) => taken));
    const timer = setTimeout(() => {
      this.isWaiting = true;
    });
    const [ended] = (await within(this.longestWaitMs, Promise.all([outcomes, work]))) ?? [];
    clearTimeout(timer);
    this.isWaiting = false;
    return (
      ended && this.guids.every((guid) => ended[this.ahead.findLastIndex((turn) => turn.guids.includes(guid))] ?? true)
    );
  }

  /**
   * Waits no longer, since nobody will tell how it ends, and tells the operator. A save and a T-bar that rests mid-way ask
   * their devices by themselves.
   */
  giveUp(): void {}

  finish(isDone: boolean): void {
    if (this.isOver) return;
    this.isOver = true;
    if (!isDone && this.seq > 0) noteGivenUp(this.seq, this.guids);
    turnsAtom.set(listTurns().filter((turn) => turn !== this));
    publishHolds();
    this.resolve(isDone);
    this.resolveTaken(isDone);
  }
}

// What was pressed for a project must not reach the next one.
atEnd('project', () => {
  noteProjectEnd();
  for (const turn of listTurns()) turn.finish(false);
});
// Without a connection no report will come. The next one reads everything again.
atEnd('connection', () => {
  for (const turn of listTurns()) turn.giveUp();
});

/** Tells the page and the desk what each screen is busy with. */
export function publishHolds(): void {
  const holds = listTurns().flatMap(({ guids, kind: loadingType, exchanging }) =>
    guids.map((guid) => ({ guid, loadingType, exchanging })),
  );
  const { screenBlockList, setScreenBlockList, tellOfLayers } = useEditorStore.getState();
  if (holds.length + screenBlockList.length === 0) return;
  setScreenBlockList(holds);
  afterBatch(tellOfLayers);
}
