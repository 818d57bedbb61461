import { atEnd } from '../../api/stores/owners';
import { noteGivenUp } from '../../device/reports/reportBus';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { within } from '../../foundation/utils/within';
import { noteChangeBegin, regionsOf } from '../../layers/actions/changeBegins';
import { LONGEST_WAIT_MS } from '../../layers/actions/editsUnderWay';
import type { ScreenHold } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { devicesOf, findScreens, guidsOf } from './switchTargets';

/** The turns that are not over, in the order of their presses. */
export const turnsAtom = createAtom<readonly Turn[]>('turns', []);

export const listTurns = turnsAtom.get;

/** Lists what was pressed before and has to be over first, if something is to be done with these screens. */
export function listTurnsAhead(screens: readonly ScreenRecord[], kind?: ScreenHold): Turn[] {
  const [guids, snList] = [guidsOf(screens), devicesOf(screens)];
  return listTurns().filter((turn) => {
    const isAboutLoads = [kind, turn.kind].includes(ScreenLoadingType.load) && turn.kind !== ScreenLoadingType.tbar;
    if (!isAboutLoads) return turn.guids.some((guid) => guids.includes(guid));
    // A device does nothing else while it loads a preset, whichever screen that is for. And one preset loads at a time.
    return kind === turn.kind || devicesOf(findScreens(turn.guids)).some((sn) => snList.includes(sn));
  });
}

/**
 * One switch, load or save, from the press until its devices have answered. Meanwhile it holds its screens: nobody edits
 * them, and what is pressed later for them waits or is refused.
 */
export class Turn {
  /** True when the screens show what was wanted. */
  readonly outcome: Promise<boolean>;
  guids: readonly string[] = [];
  ahead: readonly Turn[] = [];
  isOver = false;
  /** The number of its request. Its reports have the same. */
  seq = 0;
  private readonly pressedAtMs = performance.now();
  private resolve = (_isDone: boolean) => {};

  constructor(
    readonly kind: ScreenHold,
    /** Whether this console has asked for it. */
    readonly isOwn = true,
    private readonly longestWaitMs = LONGEST_WAIT_MS,
  ) {
    this.outcome = new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  /** Holds these screens from now on. At first it also takes its place behind what was pressed before. */
  hold(guids: readonly string[]): this {
    if (this.isOver) return this;
    this.guids = [...new Set(guids)];
    noteChangeBegin(regionsOf(this.guids));
    if (!listTurns().includes(this)) {
      this.ahead = listTurnsAhead(findScreens(guids), this.kind);
      turnsAtom.set([...listTurns(), this]);
    }
    publishHolds();
    return this;
  }

  /** Whether it is so long after the press that nobody expects it any more. */
  get isLate(): boolean {
    return performance.now() - this.pressedAtMs > this.longestWaitMs;
  }

  /**
   * Waits until all that is ahead is over, and this work too. False when one of the screens does not show what was wanted
   * last. Gives nothing when that takes too long.
   */
  async comes(work?: Promise<unknown>): Promise<boolean | undefined> {
    const outcomes = Promise.all(this.ahead.map(({ outcome }) => outcome));
    const [ended] = (await within(this.longestWaitMs, Promise.all([outcomes, work]))) ?? [];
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
    if (!isDone && this.seq > 0) noteGivenUp(this.seq);
    turnsAtom.set(listTurns().filter((turn) => turn !== this));
    publishHolds();
    this.resolve(isDone);
  }
}

// What was pressed for a project must not reach the next one.
atEnd('project', () => {
  for (const turn of listTurns()) turn.finish(false);
});
// Without a connection no report will come. The next one reads everything again.
atEnd('connection', () => {
  for (const turn of listTurns()) turn.giveUp();
});

/** Tells the page and the desk what each screen is busy with. */
function publishHolds(): void {
  const holds = listTurns().flatMap(({ guids, kind: loadingType, isOwn }) =>
    guids.map((guid) => ({ guid, loadingType, isOwn })),
  );
  const { screenBlockList, setScreenBlockList } = useEditorStore.getState();
  if (holds.length > 0 || screenBlockList.length > 0) setScreenBlockList(holds);
}
