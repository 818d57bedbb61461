import { isLinked } from '../../device/connectors/inputGroups';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerSourceType, LINKED_SOURCE_TYPE } from '../../foundation/enums/source';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import { toOnOff } from '../../foundation/utils/toOnOff';

const { normal, aux, fill, logo, bkg } = LayerTypeBit;

const SWITCHED_TYPES = [normal, aux, fill, logo];
const FIXED_NAMES: Partial<Record<LayerTypeBit, string>> = { [bkg]: 'BKG', [logo]: 'LOGO' };

/** Whether a layer has a key. A background keeps its key while it is off, because that key switches it on again. */
export const isLayerKept = (type: LayerTypeBit, enable: number) =>
  type === bkg || (SWITCHED_TYPES.includes(type) && Boolean(enable));

export const getLayerKey = ({ sn, id }: DeviceKey) => `${sn}_${id}`;

/** The records of those layers of one device that get a key. `selectedKeys` are made by `getLayerKey`. */
export function toPanelLayerRecords(
  sn: string,
  layers: readonly LayerRecord[],
  interfaces: readonly InterfaceRecord[] = [],
  selectedKeys?: ReadonlySet<string>,
): PanelLayerRecord[] {
  const linked = interfaces.filter(isLinked);
  return layers
    .filter(({ layerIdObj, enable }) => isLayerKept(layerIdObj.type, enable))
    .map(({ layerId: id, layerIdObj, source, general, serial, enable }) => ({
      attachScreenId: layerIdObj.attachScreenId,
      attachScreenUid: layerIdObj.screenGuid,
      id,
      type: layerIdObj.type,
      region: layerIdObj.sceneType,
      sourceType: getPanelSourceType(source.general, linked),
      name: FIXED_NAMES[layerIdObj.type] ?? general.name,
      selected: toOnOff(selectedKeys?.has(getLayerKey({ sn, id }))),
      index: [],
      sourceId: source.general.sourceId,
      deviceSn: sn,
      serial,
      originId: sn,
      enable,
    }));
}

/**
 * The type of a layer's source, as the desk knows it. Only inputs and crops are looked up: a picture or a screen may
 * have the same id as a linked interface.
 */
function getPanelSourceType(
  { sourceId, sourceType }: SourceReference,
  interfaces: readonly InterfaceRecord[],
): LayerSourceType {
  const isInput = sourceType === LayerSourceType.input || sourceType === LayerSourceType.noSource;
  if (!sourceId || (!isInput && sourceType !== LayerSourceType.crop)) return sourceType;
  const owner = findSourceInterface(sourceId, sourceType, interfaces);
  return owner && isLinked(owner) ? LINKED_SOURCE_TYPE : sourceType;
}

/** Marks the picture of a background, so that the desk tells it from the same picture on an ordinary layer. */
export const markBackgroundPicture = (layer: PanelLayerRecord): PanelLayerRecord =>
  layer.type === bkg && layer.sourceType === LayerSourceType.BKG
    ? { ...layer, sourceType: LayerSourceType.bkgPicture }
    : layer;

export function sortPanelLayers(layers: readonly PanelLayerRecord[]): PanelLayerRecord[] {
  const placeOf = ({ serial }: PanelLayerRecord) => (Number.isFinite(serial) ? serial : Number.MAX_SAFE_INTEGER);
  return layers.toSorted((a, b) => Number(b.type === bkg) - Number(a.type === bkg) || placeOf(a) - placeOf(b));
}
