import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import { findSourceInput } from '../interfaces/lookups';
import { deleteLayers } from '../layers/deleteLayers';
import { settleMosaics } from '../screens/mosaics';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

/** Takes the outputs among these interfaces out of their screens. */
export function releaseOutputs(step: Step, device: DeviceState, interfaces: InterfaceRecord[]): void {
  const isReleased = (output: { interfaceId: number }) =>
    interfaces.some(({ interfaceId }) => interfaceId === output.interfaceId);
  const screens = device.screenList.filter(({ mosaic }) => mosaic.outputs.some(isReleased));
  for (const { mosaic } of screens) mosaic.outputs = mosaic.outputs.filter((output) => !isReleased(output));
  if (screens.length > 0) settleMosaics(step, { device, screens });
}

/** Deletes the layers that ask for the inputs among these interfaces, or crops of them. */
export function releaseInputs(step: Step, device: DeviceState, interfaces: InterfaceRecord[]): void {
  const layers = device.layerList.filter(({ source: { primary } }) => {
    const input = findSourceInput(device, primary.sourceType, primary.sourceId);
    return input !== undefined && interfaces.includes(input);
  });
  deleteLayers(step, device, layers);
}
