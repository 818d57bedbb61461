// Picks the colour of a key in the picture of a layer's source. The device tells the colour, because the preview of a
// source is not exact.
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import type { FeatureElement } from '../../../kit/form/section';
import { putLayersCutoutColor } from '../../api/endpoints/layers';
import { lasting } from '../../api/stores/terms';
import { isLinked } from '../../device/connectors/inputGroups';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { deviceManager } from '../../device/core/DeviceManager';
import { findLayer } from '../../device/layerRules/layerLookup';
import { readAgain } from '../../device/reports/readReport';
import { CutoutType } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CutoutSettings, KeyColour } from '../../foundation/types/inputPicture';
import type { SourceReference } from '../../foundation/types/layer';
import { within } from '../../foundation/utils/within';
import { isAccepted, readSettledLayers } from '../actions/editRequests';
import { SETTLE_WAIT_MS, untilEditsAnswered } from '../actions/editsUnderWay';
import { untilSaved } from '../actions/layerExchange';
import { isLiving, nameLayer, noteRegion, refTo } from '../actions/layerRefs';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerInput } from '../lookups/layerPicture';
import { getCropArea } from './cropSection';
import { withoutCursor } from './keyingFields';
import { describeKeying, keyingSetting } from './keyingSection';
import { findColourPick, openColourPick, sendCursorRequest, untilCursorsShown } from './openColourPick';

/** The picture in which a colour is picked. */
export interface PickPicture {
  /** The device whose preview shows the picture. For a shared input that is the one into which it is plugged. */
  sn: string;
  source: SourceReference;
  /** The size of the whole input. */
  whole: Size;
  /** The part of the input that the layer shows. */
  area: Rectangle;
}

/**
 * Finds the picture in which a colour can be picked. Gives nothing when the layer shows no input, or one of unknown
 * size.
 */
export function findPickPicture({ sn, source }: EditorLayer): PickPicture | undefined {
  const { sourceId, sourceType } = source.general;
  const input = findLayerInput({ sn, source });
  if (!input) return undefined;
  const { width, height } = withOriginSignal(input).actualThumbTiming;
  if (!width || !height) return undefined;

  const whole = { width, height };
  const crop = sourceType === LayerSourceType.crop && input.crops?.find(({ cropId }) => cropId === sourceId)?.crop;
  const origin = isLinked(input) ? input.linkInfo.sourceInfo : undefined;
  const owner = origin && deviceManager.getDeviceStoreByKeyOfMAC(origin.identify, DeviceStoreKey.baseInfo);
  return {
    sn: owner?.sn ?? sn,
    source: { sourceId: owner ? origin.sourceId : input.interfaceId, sourceType: LayerSourceType.input },
    whole,
    area: crop ? getCropArea(crop, whole) : { x: 0, y: 0, ...whole },
  };
}

const sendCursor = (
  { sn, layerId, cutout: { type } }: EditorLayer,
  pos: Point,
  enable: OnOff,
  isThere?: () => boolean,
) =>
  sendCursorRequest(
    enable,
    () => {
      const seq = tagSequence.next(DeviceReportTag.layerCutoutCursorTag);
      return putLayersCutoutColor({ layerId, cursor: { pos, enable }, type }, { sn, seq });
    },
    isThere,
  );

/** Gives the place where the last colour was picked. Smart keying has a place of its own. */
export const readCursor = ({ cutout }: { cutout: CutoutSettings }) =>
  cutout.type === CutoutType.intelligent ? cutout.intelligence : cutout.cursor;

/** Gives the colour at a point of the whole input. Nothing when the device refuses; the operator has been told. */
export async function pickCutoutKeyColor(layer: EditorLayer, pos: Point): Promise<KeyColour | undefined> {
  const pick = findColourPick();
  const saved = untilSaved(layer);
  // A device that does not answer SAVE must not keep the operator from picking.
  const earlier = [untilEditsAnswered(layer.sn), saved && within(SETTLE_WAIT_MS, saved)];
  if (earlier.some(Boolean)) {
    // A copy that the device is still making would keep the cursor, and so would a preset that is being saved.
    await Promise.all(earlier);
    if (findColourPick() !== pick) return undefined;
  }
  const { failure, answer } = await sendCursor(layer, pos, OnOff.on);
  return isAccepted(layer.sn, failure) ? answer?.cursor.color : undefined;
}

/**
 * Tells the device that a pick is over. It then takes its cursor from the picture. A refusal is told. A layer that was
 * deleted during the pick has no cursor any more. One whose device has left the project since the pick began still has it,
 * though the page does not know the layer any more.
 */
export async function disableCutoutPickCursor(layer: EditorLayer, isOpen = lasting(layer.sn)): Promise<boolean> {
  const isDeleted = () => isOpen() && !findLayer(useEditorStore.getState().layerList, layer);
  if (isDeleted()) return true;
  const { failure } = await sendCursor(layer, readCursor(layer).pos, OnOff.off, () => !isDeleted());
  const isEnded = isDeleted() || isAccepted(layer.sn, failure);
  if (isEnded) forgetCursor(layer);
  return isEnded;
}

/** Begins a pick. `stop` ends it in the view, when something else has to end it. */
export function beginColourPick(layer: EditorLayer, stop: () => void): void {
  const name = nameLayer(layer);
  const findEnd = noteRegion(layer);
  const isOpen = lasting(layer.sn);
  async function removeCursors(isFirst: boolean): Promise<boolean> {
    const { layerList } = useEditorStore.getState();
    const picked = isFirst && nameLayer(layer) === name && findLayer(layerList, layer);
    // A switch of another console gives the layer another id or copies it, and may have put it on air with its cursor.
    // If the pick began in that moment, the cursor is on the layer that had got the id, which the next switch moves on.
    // So after a switch any cursor on the screen goes. Without one, that of another layer belongs to another console. No
    // switch is seen between two equal looks, but there the layer has kept its name.
    const mayBeMeant = ({ layerId, layerIdObj, general }: EditorLayer) =>
      layerId === layer.layerId ||
      (layerIdObj.screenGuid === layer.layerIdObj.screenGuid &&
        (findEnd() !== undefined || general.name === layer.general.name));
    const hasCursor = ({ cutout }: EditorLayer) => !isEqual(cutout, withoutCursor(cutout));
    const shown = layerList.filter(
      (one) => one === picked || (one.sn === layer.sn && mayBeMeant(one) && hasCursor(one)),
    );
    // The cursor is where the last colour was picked, and of the kind with which the pick began.
    const ends = shown.map((one) =>
      disableCutoutPickCursor({ ...one, cutout: { ...one.cutout, type: layer.cutout.type } }, isOpen),
    );
    return (await Promise.all(ends)).every(Boolean);
  }
  openColourPick([layer.sn], stop, async () => {
    const allShown = untilCursorsShown();
    const isEnded = await removeCursors(true);
    // After a switch of another console only the device knows which layer has the cursor, so the end waits for a reading.
    // The report of a switch in the same moment may have yet to come.
    // A pick that the operator has begun by then keeps its own cursor.
    const isNext = () => findEnd() === undefined && findColourPick() !== undefined;
    const removeRest = async () => isNext() || removeCursors(false);
    const isClear = allShown
      .then(() => readSettledLayers(layer.sn, removeRest))
      .then((isRead) => isRead && removeRest());
    return isEnded && (findEnd() === undefined || isClear);
  });
  void pickCutoutKeyColor(layer, readCursor(layer).pos);
}

/** Notes that a device shows no cursor any more, which it does not report. */
function forgetCursor({ sn, layerId }: EditorLayer): void {
  const cutout = findLayer(useEditorStore.getState().layerList, { sn, layerId })?.cutout;
  if (!cutout) return;
  changeLayerModel([{ sn, layerId, cutout: withoutCursor(cutout) }]);
  // A reading that began during the pick may still come with the cursor.
  readAgain(sn, DeviceStoreKey.layerList);
}

/** Gives the key its new colour, and the point where that was found. */
export function withPickedColour(cutout: CutoutSettings, pos: Point, color: KeyColour): CutoutSettings {
  const { type, hue, intelligence, brightness } = cutout;
  if (type === CutoutType.color) return { ...cutout, hue: { ...hue, pos, color } };
  if (type === CutoutType.intelligent) return { ...cutout, intelligence: { ...intelligence, pos, color } };
  return {
    ...cutout,
    brightness: { ...brightness, foregroundColor: { ...brightness.foregroundColor, ...color } },
  };
}

/**
 * Picks the colour at this point for the layers with the first one's kind of key. To another kind it would be a colour
 * for something else, such as the foreground. A pick that was refused or has ended keeps the old colour.
 */
export async function pickKeyColour(
  layers: readonly EditorLayer[],
  pos: Point,
  signal?: AbortSignal,
): Promise<boolean> {
  const [first] = layers;
  const refs = layers.map(refTo);
  const color = first && (await pickCutoutKeyColor(first, pos));
  if (!color || signal?.aborted || !refs.every(isLiving)) return false;
  const alike = layers.filter(({ cutout }) => cutout.type === first.cutout.type);
  return keyingSetting.set(alike, (cutout) => withPickedColour(cutout, pos, color));
}

/** A cancelled pick of smart keying begins anew, so that its strength does not stay fitted to another colour. */
export async function resetMattingStrength(layers: readonly EditorLayer[]): Promise<void> {
  const smart = layers.filter(({ cutout }) => cutout.type === CutoutType.intelligent);
  if (smart.length === 0) return;
  await keyingSetting.set(smart, (cutout, layer) => withDefaultStrength(cutout, describeKeying(layer)));
}

/** Puts the strength of smart keying back to what the description says. The picked colour stays. */
export function withDefaultStrength(cutout: CutoutSettings, described: FeatureElement | undefined): CutoutSettings {
  const read = (name: string) => Math.max(described?.number(`Intelligence.${name}.Value`) ?? 0, 0);
  const [mattingStrength, gainAdjust] = [read('MattingStrength'), read('GainAdjust')];
  return { ...cutout, intelligence: { ...cutout.intelligence, mattingStrength, gainAdjust } };
}
