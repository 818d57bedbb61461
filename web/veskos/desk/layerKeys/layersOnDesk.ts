import { isEqual } from '../../../common/isEqual';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { nameLayer } from '../../layers/actions/layerRefs';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getLayerKey } from '../../sync/payload/layerRecords';

/** How many lists are kept. The desk shows the newest one, or is a few behind. */
const KEPT_COUNT = 20;

interface NumberedList {
  number: number;
  /** The names of the layers by their ids. */
  names: Readonly<Record<string, string>>;
}

/** The lists of layers that the desk was sent. The newest one is the last. @owner page */
let lists: readonly NumberedList[] = [];

/**
 * Numbers a list of layers for the desk. Its keys name layers by ids, which go to other layers with every take. With the
 * number of the list that the desk shows, such an id names the layer that the operator has seen on the key.
 */
export function numberLayers(records: readonly PanelLayerRecord[]): number {
  const names = Object.fromEntries(
    records.map(({ deviceSn: sn, id }) => [getLayerKey({ sn, id }), nameLayer({ sn, layerId: id })]),
  );
  const last = lists.at(-1);
  if (last && isEqual(last.names, names)) return last.number;
  const number = (last?.number ?? 0) + 1;
  lists = [...lists.slice(1 - KEPT_COUNT), { number, names }];
  return number;
}

const findLists = (numbers: readonly number[]) => lists.filter(({ number }) => numbers.includes(number));

/**
 * Finds the layer that had an id in some lists. If it was not the same layer in all of them, nobody knows which one the
 * operator meant. Without a list it is the one that has the id now.
 */
export function findNumberedLayer(numbers: readonly number[] = [], key: DeviceKey): EditorLayer | undefined {
  const names = findLists(numbers).flatMap((list) => list.names[getLayerKey(key)] ?? []);
  const [name = nameLayer({ ...key, layerId: key.id }), ...others] = new Set(names);
  if (others.length > 0) return undefined;
  return useEditorStore.getState().layerList.find((layer) => nameLayer(layer) === name);
}
