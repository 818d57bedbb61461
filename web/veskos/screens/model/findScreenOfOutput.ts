import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** Finds the first screen that sends its picture over this connector. */
export const findScreenOfOutput = (screens: readonly ScreenRecord[], sn: string, interfaceId: number) =>
  screens.find(({ mosaic }) =>
    (mosaic.outputs ?? []).some((output) => output.sn === sn && output.interfaceId === interfaceId),
  );
