/*
 * Shifts the outputs of a screen when its bezels change, on the devices that share it. Outputs
 * move by the difference between the old and the new gaps, so repeated changes do not add up. The
 * old gaps are read from the screen itself, so a caller must store the new edge after this call,
 * not before.
 */
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo, SwitchedSize } from '../../../web/veskos/foundation/types/screen';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';
import { getOwnShares } from './lookups';
import { isRegularGrid, listStarts } from './mosaicGeometry';

/**
 * Moves the outputs of a screen apart by the bezels between its panels, or together again without bezels. Gives the
 * shares that have changed.
 */
export function spreadOutputs(
  state: ServiceState,
  guid: string,
  edge: SwitchedSize,
): { device: DeviceState; screens: DeviceScreenInfo[] }[] {
  const shares = getOwnShares(state, guid);
  const outputs = shares.flatMap(({ screen }) => screen.mosaic.outputs);
  if (!isRegularGrid(outputs)) return edge.enable ? refuse('bezels need a regular grid of outputs') : [];

  const { columns, rows } = listStarts(outputs);
  const before = gapsOf(shares[0]?.screen.edge);
  const after = gapsOf(edge);
  if (before.width === after.width && before.height === after.height) return [];
  for (const { pos, crop } of outputs) {
    // The index is the number of gaps to the left. Going from 20 to 12 moves a second column from
    // 1940 by 1 * (12 - 20) to 1932, while the first stays put.
    pos.x += columns.indexOf(pos.x + crop.x) * (after.width - before.width);
    pos.y += rows.indexOf(pos.y + crop.y) * (after.height - before.height);
  }
  return shares.map(({ device, screen }) => ({ device, screens: [screen] }));
}

const gapsOf = (edge: { enable: OnOff; width: number; height: number } | undefined) =>
  edge?.enable ? edge : { width: 0, height: 0 };
