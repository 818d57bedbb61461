import { keepIfEqual } from '../../common/isEqual';
import { deviceManager } from '../device/core/DeviceManager';
import type { LayerKey } from '../device/layerRules/layerLookup';
import { changeNamed } from '../device/reports/listChanges';
import type { Change } from '../foundation/stores/change';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../foundation/types/layer';
import { withWindow } from './withWindow';

export type Layers = readonly LayerRecord[];

/** Changes the layers that the page has stored for one device. The editor's own list of layers follows at once. */
export const updateDeviceLayerList = (sn: string, change: Change<Layers>) =>
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.layerList, change);

/**
 * Draws a change of layers on the page: each given field replaces the layer's own. No device is told, so the caller
 * sends the request.
 */
export function changeLayerModel(changes: readonly (LayerKey & Partial<LayerRecord>)[]): void {
  for (const sn of new Set(changes.map((change) => change.sn))) {
    const own = changes.filter((change) => change.sn === sn);
    updateDeviceLayerList(sn, (layers) =>
      changeNamed(layers, 'layerId', own, (old, { sn: _, window, ...fields }) => {
        const changed = { ...old, ...fields };
        return keepIfEqual(old, window ? withWindow(changed, window) : changed);
      }),
    );
  }
}
