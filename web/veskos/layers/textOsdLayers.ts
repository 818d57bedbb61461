// The text OSD layers of devices as they were before an edit that the operator may still give up.
import { changeNamed } from '../device/reports/listChanges';
import { readDeviceLayerList } from '../foundation/stores/readDeviceSections';
import { changeLayers, type Layers } from './changeLayers';
import { isTextOsdLayer } from './panelInfo';

/** A stored record is never changed in place, so to keep it is as good as to copy it. */
const OSDLayerList = new Map<string, Layers>();

export const setOSDLayerList = (sn: string, layers: Layers) => void OSDLayerList.set(sn, layers.filter(isTextOsdLayer));
export const getOSDLayerList = (sn: string) => OSDLayerList.get(sn);
export const clearOSDLayerList = (sn: string) => void OSDLayerList.delete(sn);
export const clearAllOSDLayerList = () => OSDLayerList.clear();

export function updateAllOSDLayerList(snList: readonly string[]): void {
  for (const sn of snList) setOSDLayerList(sn, readDeviceLayerList(sn));
}

/** A layer that was deleted meanwhile stays so, and one that has taken over its id is left alone. */
export function restoreOSDLayerLists(): void {
  for (const [sn, kept] of OSDLayerList) {
    changeLayers(sn, (layers) => changeNamed(layers, 'layerId', kept, (now, old) => (isTextOsdLayer(now) ? old : now)));
  }
  clearAllOSDLayerList();
}
