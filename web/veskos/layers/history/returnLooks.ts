// Takes back an edit that has changed many settings of layers at once, as an applied layer preset does.
import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { findLayer } from '../../device/layerRules/layerLookup';
import { formatMessage } from '../../foundation/messages/lookup';
import { findEditableLayers, readSettledLayers } from '../actions/editRequests';
import { findReferredLayer, type LayerRef, noteOwnWork, refTo } from '../actions/layerRefs';
import { moveLayersTo } from '../actions/windowSetting';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findBarOfMoving } from '../lookups/editBars';
import { isPlacedByMode, returnScaleModes } from '../placement/returnScaleModes';
import { type LayerEdit, NOT_DONE } from './layerHistory';
import { returnAttributes } from './restoreAttributes';

/** How a layer looked at one moment, with its cut layer. */
interface Look {
  ref: LayerRef;
  layer: EditorLayer;
  cut: EditorLayer | undefined;
}

export function rememberLooks(refs: readonly LayerRef[]): Look[] {
  const { layerList } = useEditorStore.getState();
  return refs.flatMap((ref) => {
    const layer = findReferredLayer(ref);
    if (!layer) return [];
    const cut = layer.cutId ? findLayer(layerList, { sn: layer.sn, layerId: layer.cutId }) : undefined;
    return { ref, layer, cut };
  });
}

/** Notes that this console gives these layers and their cut layers another look, until the outcome of that is known. */
export function noteNewLook(looks: readonly Look[], outcome: Promise<boolean>): Promise<boolean> {
  const changed = looks.flatMap(({ ref, cut }) => (cut ? [ref, refTo(cut)] : ref));
  return noteOwnWork(changed, 'new look', outcome);
}

/** Makes the edit that gives layers of one device an old look back. Gives nothing when all of them have it still. */
export function returnLooks(sn: string, looks: readonly Look[]): LayerEdit | undefined {
  const changed = looks.filter((look) => !isEqual(rememberLooks([look.ref]), [look]));
  if (changed.length === 0) return undefined;
  return async () => {
    const refs = changed.map(({ ref }) => ref);
    // A late report of the edit before may have drawn an older look. Only what differs is sent, so the truth is needed.
    if (!(await readSettledLayers(sn))) return NOT_DONE;
    // The edit may have frozen the layer. What can be taken back of it must not fail for that.
    if (!findEditableLayers(refs, findBarOfMoving)) return NOT_DONE;
    const before = rememberLooks(refs);
    const isWhole = await noteNewLook(before, giveLooks(sn, changed));
    if (!isWhole) toast.warning(formatMessage({ id: 'layer-preset-undone-in-part' }));
    return { isDone: true, reversal: returnLooks(sn, before) };
  };
}

/** Gives layers the looks that they had, and says whether the device has taken all of them. */
async function giveLooks(sn: string, looks: readonly Look[]): Promise<boolean> {
  const moved = looks.filter(({ ref, layer }) => !isEqual(findReferredLayer(ref)?.window, layer.window));
  const windows = new Map(moved.map(({ ref, layer }) => [ref, layer.window]));
  const outcomes = [moved.length === 0 || (await moveLayersTo(windows)()).isDone];
  for (const { ref, layer, cut } of looks) outcomes.push(await returnAttributes(ref, layer, cut));
  const placed = looks.filter(({ layer }) => isPlacedByMode(layer));
  const modes = new Map(placed.map(({ ref, layer }) => [ref, layer.scale.mode]));
  outcomes.push((await returnScaleModes(sn, modes)()).isDone);
  await readSettledLayers(sn);
  return !outcomes.includes(false);
}
