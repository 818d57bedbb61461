// Keeps the text OSD layers of devices as they were before the operator began to edit them. If the operator gives the
// edit up, they are put back.
import { ownedBy } from '../../api/stores/owners';
import { changeNamed } from '../../device/reports/listChanges';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { type Layers, updateDeviceLayerList } from '../changeLayers';
import { isTextOsdLayer } from './isTextOsdLayer';

/** The kept layers, by serial number. Stored records are never changed in place, so they need not be copied. */
const OSDLayerList = ownedBy('device', new Map<string, Layers>());

export const setOSDLayerList = (sn: string, layers: Layers) => void OSDLayerList.set(sn, layers.filter(isTextOsdLayer));
export const getOSDLayerList = (sn: string) => OSDLayerList.get(sn);
export const clearOSDLayerList = (sn: string) => void OSDLayerList.delete(sn);
export const clearAllOSDLayerList = () => OSDLayerList.clear();

export function updateAllOSDLayerList(snList: readonly string[]): void {
  for (const sn of snList) setOSDLayerList(sn, readDeviceLayerList(sn));
}

/**
 * Puts the kept layers back. A layer that was deleted meanwhile stays deleted, and a layer of another kind that has
 * taken over its id is left alone.
 */
export function restoreOSDLayerLists(): void {
  for (const [sn, kept] of OSDLayerList) {
    updateDeviceLayerList(sn, (layers) =>
      changeNamed(layers, 'layerId', kept, (now, old) => (isTextOsdLayer(now) ? old : now)),
    );
  }
  clearAllOSDLayerList();
}
