/*
 * Holds the view options of the diagram in a shared atom and translates them into the look that
 * the painter takes. Whatever the caller supplies, such as the selection, is passed through
 * unchanged beside the switches.
 */
import { useMemo } from 'react';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { WallLook } from './diagram/paintWall';

/** How the diagram is shown and what dragged cabinets snap to. */
export interface TopologyViewOption {
  displayGrid: boolean;
  /**
   * This one is not part of the look: `useWallLook` leaves it out, so it changes nothing that is
   * drawn through it.
   */
  adsorptionObj: 'box-adsorption' | 'grid-adsorption';
  displayTopology: boolean;
  displayState: boolean;
  displayGroupName: boolean;
  displayOverlap: boolean;
  displayBoxColor: boolean;
  displayConfigSize: boolean;
}

/** @owner page */
export const viewOptionsAtom = createAtom<TopologyViewOption>('topology-view-options', {
  displayGrid: false,
  adsorptionObj: 'box-adsorption',
  displayTopology: true,
  displayState: true,
  displayGroupName: true,
  displayOverlap: false,
  displayBoxColor: true,
  displayConfigSize: true,
});

/** Gives what the diagram draws by these options. */
export function useWallLook(selection: ReadonlySet<string>, portKey?: string, outlines?: WallLook['outlines']) {
  // The look keeps its identity until the options or an argument change. Callers should pass a
  // stable `selection` and `outlines`, since a set built on each render would give a new look each
  // time.
  const options = useAtomValue(viewOptionsAtom);
  return useMemo(
    (): WallLook => ({
      selection,
      portKey,
      outlines,
      showsGrid: options.displayGrid,
      showsCables: options.displayTopology,
      showsStates: options.displayState,
      showsNames: options.displayGroupName,
      showsOverlaps: options.displayOverlap,
      showsColours: options.displayBoxColor,
      showsSizes: options.displayConfigSize,
    }),
    [options, selection, portKey, outlines],
  );
}
