import { findLayer } from '../../device/layerRules/layerLookup';
import { getStackPlace } from '../../device/layerRules/layerStack';
import { giveUpEdits, readLayersBack } from '../../layers/actions/editRequests';
import { noteFailedEdit } from '../../layers/actions/editsUnderWay';
import { refTo } from '../../layers/actions/layerRefs';
import { selectLayers } from '../../layers/actions/selectLayers';
import type { EditorLayer } from '../../layers/editorTypes';
import { clearLayerHistory } from '../../layers/history/layerHistory';
import { restoreLayers } from '../../layers/history/restoreLayers';
import type { LayerKeyOutcome } from '../../worker/protocol';

interface KeyWork {
  /** Whether the operator has selected something else since the beginning of the turn. */
  hasMovedOn(): boolean;
  /** Hears of each lost layer, with its new id if it is back. */
  tellReturned(layerId: number | undefined): void;
}

/**
 * Brings the page up to date after a layer key, which counts like an edit of another console. `before` are the layers
 * at the beginning of its turn. False when the look may not be the one that the operator wanted.
 */
export async function settleLayerKey(
  outcome: LayerKeyOutcome | undefined,
  snList: readonly string[],
  before: readonly EditorLayer[],
  { hasMovedOn, tellReturned }: KeyWork,
): Promise<boolean> {
  if (!outcome) return settleUnknown(snList);
  const { changedSns, lost, hasFailed, silentSns } = outcome;
  if (hasFailed) for (const sn of snList) noteFailedEdit(sn);
  if (changedSns.length === 0) return !hasFailed;

  const missing = lost.flatMap(({ id, sn }) => {
    const layer = findLayer(before, { layerId: id, sn });
    const cut = layer?.cutId ? findLayer(before, { layerId: layer.cutId, sn }) : undefined;
    return layer ? { ref: refTo(layer), layer, cut, place: getStackPlace(layer, before) } : [];
  });
  clearLayerHistory();
  for (const sn of silentSns) giveUpEdits(sn);
  await Promise.all(changedSns.filter((sn) => !silentSns.includes(sn)).map(readLayersBack));
  for (const one of missing) {
    const isBack = await restoreLayers(one.ref.sn, [one]);
    tellReturned(isBack ? one.ref.layerId : undefined);
    if (isBack && !hasMovedOn()) selectLayers([{ sn: one.ref.sn, id: one.ref.layerId }]);
  }
  return !hasFailed;
}

/** Settles the edits after the worker has died, when nobody knows how far the key had got. */
async function settleUnknown(snList: readonly string[]): Promise<false> {
  for (const sn of snList) noteFailedEdit(sn);
  clearLayerHistory();
  await Promise.all(snList.map(readLayersBack));
  return false;
}
