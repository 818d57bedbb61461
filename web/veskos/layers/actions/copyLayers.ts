import type { Rectangle } from '../../../common/geometry/shapes';
import { putLayersCopy } from '../../api/endpoints/layers';
import { getCoveredOutputs, getLayersBoundingBox } from '../../device/geometry/outputGeometry';
import { addCutCompanionWindows } from '../../device/layerRules/cutCompanions';
import { buildMirroredLayers, buildOffsetLayers } from '../../device/layerRules/layerCopies';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import { getShownArea, withOutputsOf } from '../../device/screenRules/screenOutputs';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerCopyType } from '../../foundation/enums/layer';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { assessCopies } from '../assess/layerQuestions';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findScreenOfLayer, getShareWindow } from '../placement/placeLayers';
import {
  findEditableLayers,
  isAffordable,
  makeLayersOnce,
  readLayersBack,
  type SomeLayers,
  tellFailure,
} from './editRequests';
import { type LayerRef, refTo } from './layerRefs';
import { removeNewLayers } from './removeLayers';
import { selectWhenMade } from './selectWhenMade';

interface CopyWay {
  flip: LayerCopyType;
  /** Whether the copies lie at the mirrored places, and not beside their originals. */
  isAcross: boolean;
}

/** Copies the selected layers, and selects the copies. */
export async function copyLayers(flip: LayerCopyType): Promise<boolean> {
  const selectCopies = selectWhenMade();
  const copies: DeviceKey[] = [];
  const isDone = await copyTo(useEditorStore.getState().selectedLayerData, flip, flip !== LayerCopyType.normal, copies);
  selectCopies(copies);
  return isDone;
}

/** Copies layers to the mirrored places, with a flip or without. */
export const copyLayersAcross = (layers: readonly EditorLayer[], flip: LayerCopyType) => copyTo(layers, flip, true, []);

/** Copies layers, and notes the copies. Backgrounds are left out, because a screen has only one. */
function copyTo(named: readonly EditorLayer[], flip: LayerCopyType, isAcross: boolean, copies: DeviceKey[]) {
  const layers = named.filter(({ layerIdObj }) => layerIdObj.type !== LayerTypeBit.bkg);
  const edits = groupByDevice(layers).map(([sn, own]) => copyOnDevice(sn, own.map(refTo), { flip, isAcross }, copies));
  return runLayerEdits(layers, edits);
}

const copyOnDevice =
  (sn: string, refs: readonly LayerRef[], way: CopyWay, copies: DeviceKey[]): LayerEdit =>
  async () => {
    const layers = findEditableLayers(refs);
    const body = layers && buildCopyEntries(layers, way);
    if (!body) return NOT_DONE;
    const verdict = await assessCopies(body, { sn });
    if (!isAffordable(verdict, layers[0]) || !findEditableLayers(refs)) return NOT_DONE;

    const send = () => (findEditableLayers(refs) ? putLayersCopy(body, { sn }) : undefined);
    const what = [way, layers.map(({ layerId }) => layerId)];
    const { failure, listMade } = await makeLayersOnce(sn, what, layers, send);
    if (failure) {
      tellFailure(sn, failure);
      return NOT_DONE;
    }
    // The reply does not name the copies.
    await readLayersBack(sn);
    const made = listMade();
    if (made.length !== layers.length) {
      // Which layers are the copies is not certain here, and an undo must not delete a layer of somebody else.
      return { isDone: true };
    }
    copies.push(...made.map(({ layerId }) => ({ sn, id: layerId })));
    return { isDone: true, reversal: removeNewLayers(sn, made) };
  };

function buildCopyEntries(layers: SomeLayers, { flip: setFlipType, isAcross }: CopyWay) {
  const screen = findScreenOfLayer(layers[0]);
  if (!screen) return undefined;
  const copying = {
    // The device puts each new copy in front of all others. Made from back to front, the copies keep their order.
    selectLayersModel: layers.toSorted((a, b) => a.zorder - b.zorder),
    namePrefix: formatMessage({ id: 'create-layer-name-prefix' }),
    picturePrefix: formatMessage({ id: 'picture-prefix' }),
    setFlipType,
  };
  const { x: screenX, width: screenW } = getShownArea(layers[0].sn, screen);
  const entries = isAcross
    ? buildMirroredLayers({ ...copying, screenX, screenW })
    : buildOffsetLayers({ ...copying, room: findRoomForCopies(layers, screen) });
  return addCutCompanionWindows(entries, useEditorStore.getState().layerList);
}

/**
 * Finds the area in which the copies must lie: the outputs that the copied layers cover already. On a further output a
 * copy would cost more resources, and on an output of another device it would not be seen.
 */
function findRoomForCopies(layers: SomeLayers, screen: ScreenRecord): Rectangle {
  const { sn } = layers[0];
  const covered = layers.flatMap(({ window }) => getCoveredOutputs(window, withOutputsOf(sn, screen).mosaic.outputs));
  return covered.length > 0 ? getLayersBoundingBox(covered) : getShareWindow(screen, sn);
}
