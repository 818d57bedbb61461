import type { Rectangle } from '../../../common/geometry/shapes';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import type { ScreenResources } from '../../foundation/types/layer';
import { getCoveredOutputs, type OutputKey, type ScreenOfOutputs } from '../geometry/outputGeometry';

/** The slots of a device whose cards can carry another layer. */
export interface FreeResourceSlots {
  sn: string;
  slotIds: number[];
}

export interface SlottedOutput extends OutputKey {
  /** Missing while the device's interfaces are not known. */
  slotId: number | undefined;
}

/** Lists the slots of each device whose cards can carry another layer. A device with full cards only is left out. */
export const getFreeResourceSlots = (
  devices: readonly { sn: string; resourceList?: readonly Pick<ScreenResources, 'resources'>[] }[],
  sceneType: RegionFlag,
): FreeResourceSlots[] =>
  devices.flatMap(({ sn, resourceList }) => {
    const cards = resourceList?.[0]?.resources.find((scene) => scene.sceneType === sceneType)?.subcards ?? [];
    const slotIds = cards.filter(({ totalCount, usedCount }) => totalCount > usedCount).map(({ slotId }) => slotId);
    return slotIds.length > 0 ? [{ sn, slotIds }] : [];
  });

/**
 * Whether two records may belong to the same device. Ids and slots repeat across devices, and a record without a serial
 * number may belong to any of them.
 */
const mayShareDevice = (a: { sn?: string }, b: { sn?: string }) => !a.sn || !b.sn || a.sn === b.sn;

export const isSameOutput = (a: OutputKey, b: OutputKey) => a.interfaceId === b.interfaceId && mayShareDevice(a, b);

export const hasFreeSlot = (output: SlottedOutput, freeSlots: readonly FreeResourceSlots[]) =>
  freeSlots.some((device) => mayShareDevice(device, output) && device.slotIds.some((id) => id === output.slotId));

/**
 * Whether one of the outputs is on a card that cannot carry another layer. Outputs that are missing among the
 * interfaces do not count.
 */
export const outputsLackFreeSlots = (
  outputs: readonly OutputKey[],
  interfaces: readonly SlottedOutput[],
  freeSlots: readonly FreeResourceSlots[],
) =>
  interfaces.some((known) => outputs.some((output) => isSameOutput(output, known)) && !hasFreeSlot(known, freeSlots));

export const windowNeedsBusySlots = (
  window: Rectangle,
  screen: Pick<ScreenOfOutputs, 'mosaic'>,
  interfaces: readonly SlottedOutput[],
  freeSlots: readonly FreeResourceSlots[],
) => outputsLackFreeSlots(getCoveredOutputs(window, screen.mosaic?.outputs), interfaces, freeSlots);
