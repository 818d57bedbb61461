import { keepIfEqual } from '../../common/isEqual';
import { deviceManager } from '../device/core/DeviceManager';
import { withScreenGuid } from '../device/layerRules/layerScreenKey';
import { changeEach } from '../device/reports/listChanges';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../foundation/types/layer';
import { type Layers, updateDeviceLayerList } from './changeLayers';
import type { EditorLayer } from './editorTypes';
import { LayerEditorStore } from './layerEditorStore';
import { getPanelInfo } from './panelInfo';

/** One device's share of the editor's list. */
interface Share {
  sn: string;
  layers: readonly EditorLayer[];
  panels: ReturnType<typeof getPanelInfo> | undefined;
}

/**
 * Keeps the editor's list of layers equal to the layers of all devices, ordered by serial number. Gives the function
 * that ends this.
 */
export function followDeviceLayers(): () => void {
  const shares: Share[] = [];
  // An unchanged record keeps its editor layer, so that its views need not be drawn again.
  const forms = new WeakMap<LayerRecord, EditorLayer>();

  function toEditorLayer(sn: string, record: LayerRecord): EditorLayer {
    const known = forms.get(record);
    if (known?.sn === sn) return known;
    const layer = { ...record, sn };
    forms.set(record, layer);
    return layer;
  }

  function addShare(sn: string): Share {
    const share = { sn, layers: [], panels: undefined };
    shares.push(share);
    shares.sort((a, b) => (a.sn < b.sn ? -1 : 1));
    return share;
  }

  function onLayers(sn: string, records: Layers = []): void {
    // Everybody finds the layers of a screen by its guid. Storing the completed layers calls this function again.
    const placed = changeEach(records, (layer) => withScreenGuid(layer, sn));
    if (placed !== records) {
      updateDeviceLayerList(sn, (layers) => changeEach(layers, (layer) => withScreenGuid(layer, sn)));
      return;
    }
    const known = shares.find((share) => share.sn === sn);
    if (!known && records.length === 0) return;
    const share = known ?? addShare(sn);
    const shownPanels = share.panels;
    share.layers = records.map((record) => toEditorLayer(sn, record));
    share.panels = keepIfEqual(shownPanels, getPanelInfo(sn, records));
    if (records.length === 0) shares.splice(shares.indexOf(share), 1);

    const all = ([] as EditorLayer[]).concat(...shares.map(({ layers }) => layers));
    LayerEditorStore.getState().setLayerList(all, share.panels === shownPanels ? undefined : joinPanels(shares));
  }

  return deviceManager.watchSection(DeviceStoreKey.layerList, onLayers);
}

const joinPanels = (shares: readonly Share[]) => ({
  bkgPanelInfo: Object.assign({}, ...shares.map(({ panels }) => panels?.bkg)),
  osdPanelInfo: Object.assign({}, ...shares.map(({ panels }) => panels?.osd)),
});
