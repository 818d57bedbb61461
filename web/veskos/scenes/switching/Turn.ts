import { atEnd } from '../../api/stores/owners';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { ScreenHold } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { devicesOf, findScreens, guidsOf } from './switchTargets';

/** The turns that are not over, in the order of their presses. */
const turns = new Set<Turn>();

export const listTurns = () => [...turns];

/** Lists what was pressed before and has to be over first, if these screens are to be switched or saved. */
export function listTurnsAhead(screens: readonly ScreenRecord[]): Turn[] {
  const [guids, snList] = [guidsOf(screens), devicesOf(screens)];
  return listTurns().filter((turn) =>
    // A device does nothing else while it loads a preset, whichever screen that is for.
    turn.kind === ScreenLoadingType.load
      ? devicesOf(findScreens(turn.guids)).some((sn) => snList.includes(sn))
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
  readonly ahead: readonly Turn[];
  private resolve = (_isDone: boolean) => {};

  constructor(
    readonly kind: ScreenHold,
    public guids: readonly string[],
    /** Whether this console has asked for it. */
    readonly isOwn = true,
  ) {
    this.ahead = listTurnsAhead(findScreens(guids));
    this.outcome = new Promise((resolve) => {
      this.resolve = resolve;
    });
    turns.add(this);
    publishHolds();
  }

  get isOver(): boolean {
    return !turns.has(this);
  }

  hold(guids: readonly string[]): void {
    this.guids = [...new Set(guids)];
    publishHolds();
  }

  /** Waits until all that is ahead is over. False when one of the screens does not show what was wanted last. */
  async comes(): Promise<boolean> {
    const outcomes = await Promise.all(this.ahead.map(({ outcome }) => outcome));
    return this.guids.every((guid) => outcomes[this.ahead.findLastIndex(({ guids }) => guids.includes(guid))] ?? true);
  }

  finish(isDone: boolean): void {
    if (!turns.delete(this)) return;
    publishHolds();
    this.resolve(isDone);
  }
}

// What was pressed for a project must not reach the next one.
atEnd('project', () => {
  for (const turn of turns) turn.finish(false);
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
