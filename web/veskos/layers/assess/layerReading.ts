// Reads a layer for the resource assessment. The devices' records, the editor's copies and what a plug-in is asked all
// pass here, and presets of older devices spell some fields in another way, so every field may be missing.
import type { Rectangle } from '../../../common/geometry/shapes';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';

interface SourceIdentifier {
  sourceType?: number;
  sourceId?: number | string;
  SourceType?: number;
  SourceId?: number | string;
}

interface Switched {
  enable?: number | boolean;
}

export interface AssessableLayer {
  sn?: string;
  layerId?: number;
  id?: number;
  serial?: number;
  zorder?: number;
  enable?: number | boolean;
  window?: Partial<Rectangle>;
  layerIdObj?: {
    type?: number;
    sceneType?: number;
    screenGuid?: string;
    attachScreenId?: number | string;
    id?: number;
  };
  general?: { name?: string; resource?: number; capacity?: number; flipType?: number };
  source?: SourceIdentifier & {
    general?: SourceIdentifier & { sourceName?: string; connectorType?: number };
    primary?: SourceIdentifier;
    layerSourceIdentifier?: SourceIdentifier;
    LayerSourceIdentifier?: SourceIdentifier;
  };
  sourceType?: number;
  sourceId?: number | string;
  fillId?: number;
  cutId?: number;
  cutFill?: Switched;
  CutFill?: Switched;
  keyFrame?: Switched;
  keyframe?: Switched;
  supportKeyFrame?: boolean;
}

/** What the outcome of an assessment tells about a layer. */
export interface AssessLayerInfo {
  layerId?: number;
  screenId?: number;
  screenGuid?: string;
  serial?: number;
  name?: string;
  sceneType?: number;
}

export type LayersById<Layer = AssessableLayer> = ReadonlyMap<number, Layer>;

const { empty, noSource, PGM, PVW, BKG, Logo, liveBKG } = LayerSourceType;
const WITHOUT_SOURCE: readonly number[] = [empty, noSource];
const WITHOUT_KEY_FRAMES: readonly number[] = [empty, noSource, BKG, Logo, PVW];
const UNFIT_FOR_CUT: readonly number[] = [empty, noSource, PGM, BKG, Logo];
const KEY_FRAME_TYPES: readonly (number | undefined)[] = [LayerTypeBit.normal, LayerTypeBit.fill, LayerTypeBit.aux];

/** Gives a finite number. Blank text and everything else that is no number gives nothing. */
export function toNumber(value: unknown): number | undefined {
  if (value === undefined || value === null || (typeof value === 'string' && value.trim() === '')) return undefined;
  const number = Number(value);
  return Number.isFinite(number) ? number : undefined;
}

export const toNumbers = (values: Iterable<unknown> = []): number[] =>
  [...values].flatMap((value) => toNumber(value) ?? []);

export const isOnValue = (value: unknown) => value === true || value === OnOff.on;
const isOffValue = (value: unknown) => value === false || value === OnOff.off;

/** Gives the id by which the plug-in knows a layer. Text does not count, even when it is the text of a number. */
export function getAssessLayerId({ layerId, id }: { layerId?: unknown; id?: unknown }): number | undefined {
  const known = layerId ?? id;
  return typeof known === 'number' ? known : undefined;
}

export const getLayerNumericId = ({ layerId, id }: AssessableLayer) => toNumber(layerId ?? id);
export const getLayerSerial = ({ serial }: AssessableLayer) => toNumber(serial);
export const getLayerZorder = ({ zorder }: AssessableLayer) => toNumber(zorder) ?? 0;
export const getLayerType = ({ layerIdObj }: AssessableLayer) => toNumber(layerIdObj?.type);

export const normalizeAssessLayerIds = <Layer extends AssessableLayer>(layers: readonly Layer[] = []): Layer[] =>
  layers.map((layer) => {
    const layerId = getAssessLayerId(layer);
    return typeof layer.layerId === 'number' || layerId === undefined ? layer : { ...layer, layerId };
  });

export const indexLayersById = <Layer extends AssessableLayer>(layers: readonly Layer[]): Map<number, Layer> =>
  new Map(
    layers.flatMap((layer) => {
      const id = getLayerNumericId(layer);
      return id === undefined ? [] : [[id, layer] as const];
    }),
  );

export const getLayerSourceType = ({ source, sourceType }: AssessableLayer) =>
  toNumber(
    source?.general?.sourceType ??
      source?.layerSourceIdentifier?.sourceType ??
      source?.LayerSourceIdentifier?.SourceType ??
      source?.LayerSourceIdentifier?.sourceType ??
      sourceType,
  );

export const getLayerSourceId = ({ source, sourceId }: AssessableLayer) =>
  String(
    source?.general?.sourceId ??
      source?.layerSourceIdentifier?.sourceId ??
      source?.LayerSourceIdentifier?.SourceId ??
      source?.sourceId ??
      sourceId ??
      '',
  );

/** True when the layer shows nothing, or something of one of these types. */
function showsNothingBut(types: readonly number[], layer: AssessableLayer): boolean {
  const type = getLayerSourceType(layer);
  return type === undefined || types.includes(type) || getLayerSourceId(layer) === '';
}

export const hasEmptySource = (layer: AssessableLayer) => showsNothingBut(WITHOUT_SOURCE, layer);
export const hasStaticSource = (layer: AssessableLayer) => showsNothingBut(WITHOUT_KEY_FRAMES, layer);
export const hasInvalidCutSource = (layers: readonly AssessableLayer[]) =>
  layers.some((layer) => getLayerType(layer) === LayerTypeBit.cut && showsNothingBut(UNFIT_FOR_CUT, layer));

export function hasPgmOrBkgSource(layer: AssessableLayer): boolean {
  const type = getLayerSourceType(layer);
  return type === PGM || type === BKG;
}

/** A live background is judged even where other backgrounds are not, because its sources take resources. */
export const isLiveBkgLayer = ({ source }: AssessableLayer) =>
  [source?.general, source?.primary].some((part) => Number(part?.sourceType) === liveBKG);

export const isLayerEnabled = ({ enable }: AssessableLayer) => enable === undefined || isOnValue(enable);
export const isKeyframeEnabled = ({ keyFrame, keyframe }: AssessableLayer) =>
  isOnValue(keyFrame?.enable ?? keyframe?.enable);
export const isCutFillDisabled = ({ cutFill, CutFill }: AssessableLayer) =>
  isOffValue(cutFill?.enable ?? CutFill?.enable);

/** A cut layer only shapes its fill layer, so that one stands for both. */
export function resolveCutFillLayer<Layer extends AssessableLayer>(layer: Layer, layers: LayersById<Layer>): Layer {
  const fillId = getLayerType(layer) === LayerTypeBit.cut ? toNumber(layer.fillId) : undefined;
  return (fillId !== undefined && layers.get(fillId)) || layer;
}

/** True for a cut layer whose shaping is switched off, be it on itself or on its fill layer. */
export const isCutSwitchedOff = <Layer extends AssessableLayer>(layer: Layer, layers: LayersById<Layer>) =>
  getLayerType(layer) === LayerTypeBit.cut &&
  (isCutFillDisabled(layer) || isCutFillDisabled(resolveCutFillLayer(layer, layers)));

/** Gives the layers that move together: a fill layer and its cut layer. Any other layer stands alone. */
export function getCutFillPairLayers<Layer extends AssessableLayer>(layer: Layer, layers: LayersById<Layer>): Layer[] {
  const type = getLayerType(layer);
  if (type !== LayerTypeBit.cut && type !== LayerTypeBit.fill) return [layer];
  const partners = toNumbers([layer.fillId, layer.cutId]).filter((id) => id > 0);
  const pair = [...new Set([...toNumbers([getLayerNumericId(layer)]), ...partners])]
    .flatMap((id) => layers.get(id) ?? [])
    .filter((one) => !isCutSwitchedOff(one, layers));
  return pair.length > 0 ? pair : [layer];
}

export const supportsKeyframe = (
  layer: AssessableLayer,
  isLayerSupportKeyframe?: (layer: AssessableLayer) => boolean | undefined,
) => isLayerSupportKeyframe?.(layer) ?? layer.supportKeyFrame ?? KEY_FRAME_TYPES.includes(getLayerType(layer));

const getLayerScreenId = ({ layerIdObj }: AssessableLayer) => toNumber(layerIdObj?.attachScreenId ?? layerIdObj?.id);

export const getLayerPlaceKey = (layer: AssessableLayer) =>
  `${layer.layerIdObj?.screenGuid ?? ''}_${getLayerScreenId(layer) ?? ''}`;

/** Gives a key that is equal for a layer in preview and the layer on air that it replaces. */
export const getLayerPairingKey = (layer: AssessableLayer) =>
  `${getLayerPlaceKey(layer)}_${getLayerSerial(layer) ?? ''}`;

export function toLayerInfo(layer: AssessableLayer): AssessLayerInfo {
  return {
    layerId: getLayerNumericId(layer),
    screenId: getLayerScreenId(layer),
    screenGuid: layer.layerIdObj?.screenGuid || undefined,
    serial: getLayerSerial(layer),
    name: layer.general?.name ?? layer.source?.general?.sourceName,
    sceneType: toNumber(layer.layerIdObj?.sceneType),
  };
}
