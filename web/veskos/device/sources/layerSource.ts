import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, LINKED_SOURCE_TYPE } from '../../foundation/enums/source';
import { STILL_LAYER_MODELS } from '../../foundation/tables/modelLists';
import type { SourceReference } from '../../foundation/types/layer';
import {
  findLayer,
  getScreenLayers,
  isBackgroundLayer,
  type LayerKey,
  type LayerOnScreen,
} from '../layerRules/layerLookup';
import { isPictureSource } from './sourceKinds';

export interface ShownSource {
  general: SourceReference;
  primary?: SourceReference;
}

/** The entry of one layer in a request that changes the sources of layers. */
export interface LayerSourceSwitch extends LayerKey {
  source: { general: SourceReference };
}

/** A source as a desk key or a list item names it. */
export interface DroppedSource {
  type: number;
  id: number;
  deviceSN?: string;
  /** For a crop, the id of the input from which it is cut. */
  parentId?: number | string;
}

type SourcedLayer = LayerKey & { source: ShownSource };

/** The kind of source for each type that a desk key or list item can name. A type that is missing here is an input. */
export const DROP_SOURCE_TYPE_MAP: Readonly<Partial<Record<number, LayerSourceType>>> = {
  [LayerSourceType.crop]: LayerSourceType.crop,
  [LayerSourceType.splice]: LayerSourceType.splice,
  [LayerSourceType.BKG]: LayerSourceType.BKG,
  [LayerSourceType.bkgPicture]: LayerSourceType.BKG,
  [LayerSourceType.Logo]: LayerSourceType.Logo,
  [LayerSourceType.PGM]: LayerSourceType.PGM,
};

/**
 * Gives the source that the operator has chosen for a layer, and not the backup that may run in its place. A device may
 * leave it out where it is the one that is shown.
 */
export const getChosenSource = <Source>({
  general,
  primary,
}: {
  general: Source;
  primary?: Source & { sourceType?: number };
}): Source => (primary?.sourceType ? primary : general);

export const isSameSource = (a: SourceReference, b: SourceReference | undefined) =>
  a.sourceId === b?.sourceId && a.sourceType === b.sourceType;

const findTopmostLayer = <Layer extends { zorder?: number }>(layers: readonly Layer[]) =>
  layers.reduce<Layer | undefined>(
    (kept, next) => (kept?.zorder && next.zorder && kept.zorder > next.zorder ? kept : next),
    undefined,
  );

type PlacedLayer = LayerKey & LayerOnScreen & { layerIdObj: { type: LayerTypeBit }; zorder?: number };

/**
 * Chooses the layer that gets a source of this device: the topmost selected one there. A layer on another device has to
 * be made again for it, so it is chosen only when there is no other. A region has a background on each of its devices,
 * so a selected background stands for all of them.
 */
export function findLayerForSource<Layer extends PlacedLayer>(
  selectedLayers: readonly Layer[],
  sourceSn: string,
  layers: readonly Layer[],
): Layer | undefined {
  const own = findTopmostLayer(selectedLayers.filter(({ sn }) => sn === sourceSn));
  const target = own ?? findTopmostLayer(selectedLayers);
  if (!target || target.sn === sourceSn || !isBackgroundLayer(target)) return target;
  const { screenGuid, sceneType } = target.layerIdObj;
  const ofRegion = getScreenLayers(screenGuid, layers, [sceneType]);
  return ofRegion.find((layer) => layer.sn === sourceSn && isBackgroundLayer(layer)) ?? target;
}

/** Finds the type of a source as requests name it. The desk has types of its own for some kinds. */
export function sourceTypeOf({ type, parentId }: DroppedSource): LayerSourceType {
  if (type === LINKED_SOURCE_TYPE && parentId) return LayerSourceType.crop;
  return DROP_SOURCE_TYPE_MAP[type] ?? LayerSourceType.input;
}

/** Whether the layer shows this source already, be it the chosen one or its backup. */
export const isSameGeneralSource = (change: LayerSourceSwitch, layers: readonly SourcedLayer[]) =>
  isSameSource(change.source.general, findLayer(layers, change)?.source.general);

/**
 * Whether the source of a layer must not be switched, because nothing would change or the layer cannot show such a
 * source. `stillLayers` tells whether the device shows pictures on ordinary layers, or is the model id of the device.
 */
export function isSameLayerSource(
  change: LayerSourceSwitch,
  layers: readonly (SourcedLayer & { layerIdObj: { type: LayerTypeBit } })[],
  stillLayers: boolean | number | undefined,
): boolean {
  const layer = findLayer(layers, change);
  if (!layer) return false;
  const wanted = change.source.general;
  const { general: shown, primary } = layer.source;
  const isBackground = layer.layerIdObj.type === LayerTypeBit.bkg && wanted.sourceType === LayerSourceType.BKG;
  if (isBackground || wanted.sourceType === LayerSourceType.pictureOSD) return isSameGeneralSource(change, layers);

  const hasStillLayers = typeof stillLayers === 'number' ? STILL_LAYER_MODELS.includes(stillLayers) : stillLayers;
  const turnsInto = (type: LayerSourceType) => wanted.sourceType === type && shown.sourceType !== type;
  if (turnsInto(LayerSourceType.Logo) || (turnsInto(LayerSourceType.BKG) && !hasStillLayers)) return true;
  return isSameSource(wanted, primary) || isSameGeneralSource(change, layers);
}

/** Whether a change of source would cost the layer its key frames, because pictures have none. */
export const isPictureSourceOnKeyFrameLayer = (
  change: Pick<LayerSourceSwitch, 'source'>,
  layer: { source: ShownSource; keyFrame?: { enable: OnOff } },
) =>
  layer.keyFrame?.enable === OnOff.on &&
  isPictureSource(change.source.general.sourceType) &&
  !isPictureSource(layer.source.general.sourceType);
