import { deviceManager } from '../device/core/DeviceManager';
import { withScreenGuid } from '../device/layerRules/layerScreenKey';
import { changeEach, keepSame } from '../device/reports/listChanges';
import { afterBatch } from '../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../foundation/types/layer';
import { compareCodeUnits } from '../foundation/utils/compareCodeUnits';
import { stopAll } from '../foundation/utils/stopAll';
import type { Layers } from './changeLayers';
import type { EditorLayer } from './editorTypes';
import { useEditorStore } from './layerEditorStore';
import { forgetScreenLayers, readScreenLayers, setScreenLayers } from './screenLayers';

/** One device's share of the editor's list. */
interface Share {
  sn: string;
  layers: readonly EditorLayer[];
  byScreen: ReadonlyMap<string, readonly EditorLayer[]>;
}

/**
 * Puts the layers of a device that name only the id of their screen onto it, since everybody finds them by its guid. They
 * may have been read before the screens.
 */
const placeOnScreens = (sn: string) =>
  deviceManager.deriveSection(sn, DeviceStoreKey.layerList, (layers) =>
    changeEach(layers, (layer) => withScreenGuid(layer, sn)),
  );

/**
 * Keeps the editor's list of layers equal to the layers of all devices, ordered by serial number, and sorts them by
 * their screens. Gives the function that ends this.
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
    const share = { sn, layers: [], byScreen: new Map() };
    shares.push(share);
    shares.sort((a, b) => compareCodeUnits(a.sn, b.sn));
    return share;
  }

  /** Sorts the layers of one device by their screens, and renews the lists of those screens where something changed. */
  function sortByScreen(share: Share): void {
    const old = share.byScreen;
    share.byScreen = groupByScreen(share.layers);
    for (const guid of new Set([...old.keys(), ...share.byScreen.keys()])) {
      const [before, own] = [old.get(guid) ?? [], share.byScreen.get(guid) ?? []];
      if (keepSame(before, own) === before) continue;
      const others = readScreenLayers(guid).filter(({ sn }) => sn !== share.sn);
      setScreenLayers(
        guid,
        [...others, ...own].sort((a, b) => compareCodeUnits(a.sn, b.sn)),
      );
    }
  }

  function onLayers(sn: string, records: Layers = []): void {
    // Storing the placed layers calls this function again.
    if (records.some((layer) => withScreenGuid(layer, sn) !== layer)) {
      placeOnScreens(sn);
      return;
    }
    const known = shares.find((share) => share.sn === sn);
    if (!known && records.length === 0) return;
    const share = known ?? addShare(sn);
    share.layers = records.map((record) => toEditorLayer(sn, record));
    sortByScreen(share);
    if (records.length === 0) shares.splice(shares.indexOf(share), 1);

    const all = ([] as EditorLayer[]).concat(...shares.map(({ layers }) => layers));
    useEditorStore.getState().setLayerList(all);
    afterBatch(useEditorStore.getState().tellOfLayers);
  }

  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.layerList, onLayers),
    deviceManager.watchSection(DeviceStoreKey.screenList, placeOnScreens),
    forgetScreenLayers,
  );
}

function groupByScreen(layers: readonly EditorLayer[]): Share['byScreen'] {
  const groups = new Map<string, EditorLayer[]>();
  for (const layer of layers) {
    const { screenGuid } = layer.layerIdObj;
    const group = groups.get(screenGuid);
    if (group) group.push(layer);
    else groups.set(screenGuid, [layer]);
  }
  return groups;
}
