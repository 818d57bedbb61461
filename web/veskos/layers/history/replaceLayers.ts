// What happens when the ids of a device name other layers than before.
import { isEqual } from '../../../common/isEqual';
import { isUnseen } from '../../device/reread/missedReports';
import { getChosenSource, isSameSource } from '../../device/sources/layerSource';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import { isExchanging, isGoingOnAir } from '../actions/layerExchange';
import { endLook, endRefs, isOwnWork, noteOthersEdit } from '../actions/layerRefs';
import { type Layers, updateDeviceLayerList } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';

/**
 * Stores a list of layers that somebody else has made, or a switch or load. With `isExchange` every id may name another
 * layer, however alike the two are.
 */
export function replaceLayers(sn: string, change: (layers: Layers) => Layers, isExchange = false): void {
  const before = readDeviceLayerList(sn);
  updateDeviceLayerList(sn, change);
  endReplaced(sn, before, isExchange);
}

/** Leaves out on which outputs a layer lies. The device works that out after a move, and only a reading tells it. */
const withoutOutputs = ({ general, ...layer }: LayerRecord) => ({
  ...layer,
  general: { ...general, interfaces: undefined },
});

const isAsBefore = (one: LayerRecord, other: LayerRecord) => isEqual(withoutOutputs(one), withoutOutputs(other));

/**
 * Whether two records that were read one after the other can be of the same layer. Under another name that takes all else
 * to be as before, and under the same one so many of its source and its place. Others hardly change both at once, while a
 * layer preset of this console may.
 */
function isLike(one: LayerRecord, { general, ...other }: LayerRecord, leastSame: 0 | 1 | 2): boolean {
  const { name } = one.general;
  if (general.name !== name) return isAsBefore(one, { ...other, general: { ...general, name } });
  return (
    Number(isSameSource(readSource(one), readSource(other))) + Number(isEqual(one.window, other.window)) >= leastSame
  );
}

const isInSameRegion = ({ layerIdObj: one }: LayerRecord, { layerIdObj: other }: LayerRecord) =>
  one.screenGuid === other.screenGuid && one.sceneType === other.sceneType;

/** Gives a layer the ids of another one, as it gets them when it comes to the region of that. */
const movedTo = ({ layerId, layerIdObj, cutId, fillId }: LayerRecord, layer: LayerRecord): LayerRecord => ({
  ...layer,
  layerId,
  layerIdObj,
  cutId,
  fillId,
});

/**
 * Gives the layer that was on air as the page draws it once a switch has brought it in place of the old one. A drag under
 * way goes on at its own place, also over a layer with another name.
 */
const drawnAs = (layer: LayerRecord, old: LayerRecord, onAir: LayerRecord): LayerRecord => ({
  ...movedTo(layer, onAir),
  window: layer.general.name === old.general.name ? onAir.window : layer.window,
});

const readSource = ({ source }: Pick<LayerRecord, 'source'>) => getChosenSource<SourceReference>(source);

/**
 * Whether a layer of which its device has told before is there now, and its id names no other one. Another look may have
 * one with the same source and place under that id. In the same look, another console may have changed the layer.
 */
export const isStillThere = (sn: string, layer: LayerRecord, isOtherLook: boolean) =>
  readDeviceLayerList(sn).some((now) =>
    isOtherLook
      ? isAsBefore(now, layer)
      : now.layerId === layer.layerId && isInSameRegion(now, layer) && isLike(now, layer, 2),
  );

/**
 * Ends all that is held of layers whose ids name other layers by now: their references, their selection and the steps
 * of the history. A layer that is as before keeps them. `before` is what the page had under the ids.
 */
export function endReplaced(sn: string, before: Layers, isExchange = false): void {
  const now = new Map(readDeviceLayerList(sn).map((layer) => [layer.layerId, layer]));
  const { selectedLayerIdData: selected, setSelectedLayerIdData } = useEditorStore.getState();

  const isOn = (guid: string) => (layer: LayerRecord) => layer.layerIdObj.screenGuid === guid;
  // A cut or take holds its screens, and leaves the others of its device as they are.
  const areHeld = before.some(isGoingOnAir);
  // Nobody edits a region while its layers are exchanged, so whatever differs there is another layer.
  const isSwitched = (layer: LayerRecord) => (isExchange && !areHeld) || isExchanging(layer);

  // Layers of both regions often have the same name and place, so a switch shows in the source that was in the other one.
  const isFromOtherRegion = (layer: LayerRecord, old: LayerRecord) =>
    !isSameSource(readSource(layer), readSource(old)) &&
    before.some(
      (one) =>
        isOn(old.layerIdObj.screenGuid)(one) &&
        !isInSameRegion(one, old) &&
        one.general.name === layer.general.name &&
        isSameSource(readSource(one), readSource(layer)),
    );

  // A switch without SWAP leaves the preview as it is. What the operator has changed there meanwhile is no other layer,
  // unless it looks as one that was on air.
  const isLeftBySwitch = (layer: LayerRecord, old: LayerRecord) =>
    old.layerIdObj.sceneType === RegionFlag.PVW &&
    isGoingOnAir(old) &&
    isLike(layer, old, 1) &&
    !before.some(
      (one) =>
        isOn(old.layerIdObj.screenGuid)(one) &&
        !isInSameRegion(one, old) &&
        isAsBefore(drawnAs(layer, old, one), layer),
    );

  // After missed reports another console may have switched.
  const isDoubted = isUnseen(sn, DeviceStoreKey.layerList);
  function findLeastSame(layer: LayerRecord, old: LayerRecord): 0 | 1 | 2 {
    if (isDoubted) return 2;
    if (isOwnWork({ ...old, sn }, 'new look')) return 0;
    return isFromOtherRegion(layer, old) ? 2 : 1;
  }

  function isReplaced(old: LayerRecord): boolean {
    const layer = now.get(old.layerId);
    if (!layer) return !isOwnWork({ ...old, sn }, 'deletion');
    if (layer === old) return false;
    if (isSwitched(old)) return !isAsBefore(layer, old) && !isLeftBySwitch(layer, old);
    return !isLike(layer, old, findLeastSame(layer, old));
  }

  const replaced = before.filter(isReplaced);
  // A switch may bring the same layers under the same ids, and one more.
  const known = new Set(before.map(({ layerId }) => layerId));
  const brought = [...now.values()].filter((layer) => !known.has(layer.layerId) && isSwitched(layer));
  // Elsewhere an id that is not there any more only tells that somebody has deleted a layer.
  for (const layer of [...replaced, ...brought])
    if (isDoubted || isSwitched(layer) || now.has(layer.layerId)) endLook({ ...layer, sn });
  if (replaced.length === 0) return;
  const gone = new Set(replaced.map(({ layerId }) => layerId));
  if (isExchange) noteOthersEdit(replaced.map(({ layerId }) => ({ sn, layerId })));
  endRefs((ref) => ref.sn === sn && gone.has(ref.layerId));
  const kept = selected.filter((key) => key.sn !== sn || !gone.has(key.id));
  if (kept.length < selected.length) setSelectedLayerIdData(kept);
}
