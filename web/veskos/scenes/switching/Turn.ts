import { atEnd } from '../../api/stores/owners';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { ScreenHold } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { devicesOf, findScreens, guidsOf } from './switchTargets';

/** The turns that are not over, in the order of their presses. */
export const turnsAtom = createAtom<readonly Turn[]>('turns', []);

export const listTurns = turnsAtom.get;

/** Lists what was pressed before and has to be over first, if something is to be done with these screens. */
export function listTurnsAhead(screens: readonly ScreenRecord[], kind?: ScreenHold): Turn[] {
  const [guids, snList] = [guidsOf(screens), devicesOf(screens)];
  return listTurns().filter((turn) =>
    // A device does nothing else while it loads a preset, whichever screen that is for. And one preset loads at a time.
    turn.kind === ScreenLoadingType.load
      ? kind === turn.kind || devicesOf(findScreens(turn.guids)).some((sn) => snList.includes(sn))
      : turn.guids.some((guid) => guids.includes(guid)),
  );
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
  private resolve = (_isDone: boolean) => {};

  constructor(
    readonly kind: ScreenHold,
    /** Whether this console has asked for it. */
    readonly isOwn = true,
  ) {
    this.outcome = new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  /** Holds these screens from now on. At first it also takes its place behind what was pressed before. */
  hold(guids: readonly string[]): this {
    if (this.isOver) return this;
    this.guids = [...new Set(guids)];
    if (!listTurns().includes(this)) {
      this.ahead = listTurnsAhead(findScreens(guids), this.kind);
      turnsAtom.set([...listTurns(), this]);
    }
    publishHolds();
    return this;
  }

  /** Waits until all that is ahead is over. False when one of the screens does not show what was wanted last. */
  async comes(): Promise<boolean> {
    const outcomes = await Promise.all(this.ahead.map(({ outcome }) => outcome));
    return this.guids.every((guid) => outcomes[this.ahead.findLastIndex(({ guids }) => guids.includes(guid))] ?? true);
  }

  finish(isDone: boolean): void {
    if (this.isOver) return;
    this.isOver = true;
    turnsAtom.set(listTurns().filter((turn) => turn !== this));
    publishHolds();
    this.resolve(isDone);
  }
}

// What was pressed for a project must not reach the next one.
atEnd('project', () => {
  for (const turn of listTurns()) turn.finish(false);
});

/** Tells the page and the desk what each screen is busy with. */
function publishHolds(): void {
  const holds = new Map(
    listTurns().flatMap(({ guids, kind: loadingType }) =>
      guids.map((guid) => [`${guid} ${loadingType}`, { guid, loadingType }]),
    ),
  );
  const { screenBlockList, setScreenBlockList } = useEditorStore.getState();
  if (holds.size > 0 || screenBlockList.length > 0) setScreenBlockList([...holds.values()]);
}
