import { keepIfEqual } from '../../common/isEqual';
import { deviceManager } from '../device/core/DeviceManager';
import type { LayerKey } from '../device/layerRules/layerLookup';
import { changeNamed } from '../device/reports/listChanges';
import type { Change } from '../foundation/stores/ChangeJournal';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../foundation/types/layer';
import { withWindow } from './withWindow';

export type Layers = readonly LayerRecord[];

/** The editor's list follows the device's section at once. */
export const changeLayers = (sn: string, change: Change<Layers>) =>
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.layerList, change);

/** Draws an edit: each given field replaces the layer's own. It tells no device. */
export function changeLayerModel(changes: readonly (LayerKey & Partial<LayerRecord>)[]): void {
  for (const sn of new Set(changes.map((change) => change.sn))) {
    const own = changes.filter((change) => change.sn === sn);
    changeLayers(sn, (layers) =>
      changeNamed(layers, 'layerId', own, (old, { sn: _, window, ...fields }) => {
        const changed = { ...old, ...fields };
        return keepIfEqual(old, window ? withWindow(changed, window) : changed);
      }),
    );
  }
}
