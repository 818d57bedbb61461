import { findLayer } from '../../device/layerRules/layerLookup';
import { getStackPlace } from '../../device/layerRules/layerStack';
import { giveUpEdits, readLayersBack } from '../../layers/actions/editRequests';
import { noteFailedEdit } from '../../layers/actions/editsUnderWay';
import { selectLayers } from '../../layers/actions/selectLayers';
import type { EditorLayer } from '../../layers/editorTypes';
import { clearLayerHistory } from '../../layers/history/layerHistory';
import { restoreLayers } from '../../layers/history/restoreLayers';
import type { LayerKeyOutcome } from '../../worker/protocol';

/**
 * Brings the page up to date after a layer key, which counts like an edit of another console. `before` are the layers at
 * the beginning of its turn. False when the look may not be the one that the operator wanted.
 */
export async function settleLayerKey(
  outcome: LayerKeyOutcome | undefined,
  snList: readonly string[],
  before: readonly EditorLayer[],
): Promise<boolean> {
  if (!outcome) {
    // The worker has died, and nobody knows how far it had got.
    for (const sn of snList) giveUpEdits(sn);
  }
  const { changedSns, lost, hasFailed, silentSns } = outcome ?? NOTHING_KNOWN;
  if (hasFailed) for (const sn of snList) noteFailedEdit(sn);
  if (changedSns.length === 0) return !hasFailed;

  const missing = lost.flatMap(({ id, sn }) => {
    const layer = findLayer(before, { layerId: id, sn });
    const cut = layer?.cutId ? findLayer(before, { layerId: layer.cutId, sn }) : undefined;
    return layer ? { ref: { sn, layerId: id }, layer, cut, place: getStackPlace(layer, before) } : [];
  });
  clearLayerHistory();
  for (const sn of silentSns) giveUpEdits(sn);
  await Promise.all(changedSns.filter((sn) => !silentSns.includes(sn)).map(readLayersBack));
  for (const one of missing) {
    if (await restoreLayers(one.ref.sn, [one])) selectLayers([{ sn: one.ref.sn, id: one.ref.layerId }]);
  }
  return !hasFailed;
}

const NOTHING_KNOWN: LayerKeyOutcome = { changedSns: [], lost: [], hasFailed: true, silentSns: [] };
