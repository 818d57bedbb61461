import { RATIO_SCALE } from '../../../web/veskos/api/contract/fields';
import { ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import type { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import { CAMERA_DECODER } from '../interfaces/describeCamera';
import { findCrop, findInterface, findSourceInput, isSameSource } from '../interfaces/lookups';
import { refuse } from '../Refusal';
import { findScreen } from '../screens/lookups';
import { getSourceInUse } from '../system/backupPairs';
import { NO_SOURCE } from './makeLayer';
import type { SourceHost } from './sections';

export interface SourceFacts {
  name: string;
  size?: { width: number; height: number };
  connectorType?: InterfaceType;
  capacity?: ConnectorCapacity;
}

/** Finds a source, or nothing when the device has none such. Kinds without a list always exist, without a name. */
export function findSource(device: SourceHost, { sourceId, sourceType }: SourceReference): SourceFacts | undefined {
  switch (sourceType) {
    case LayerSourceType.input:
      return describeInput(findSourceInput(device, sourceType, sourceId));
    case LayerSourceType.internal:
    case LayerSourceType.UDisk:
    case LayerSourceType.splice:
      return describeInput(findInterface(device, sourceId));
    case LayerSourceType.crop:
      return describeCrop(device, sourceId);
    case LayerSourceType.IPC: {
      const camera = device.ipCameraList.find((held) => held.sourceId === sourceId);
      return camera && { name: camera.name, size: camera };
    }
    case LayerSourceType.liveBKG: {
      const background = device.liveBkgSourceList.find(({ id }) => id === sourceId);
      return background && { name: background.name };
    }
    case LayerSourceType.BKG:
    case LayerSourceType.Logo:
    case LayerSourceType.pictureOSD: {
      // The console takes the picture off an OSD layer with source 0.
      if (sourceType === LayerSourceType.pictureOSD && sourceId === 0) return { name: '' };
      const picture = device.pictureList.find(({ pictureId }) => pictureId === sourceId);
      return picture && { name: picture.general.name, size: picture.general };
    }
    case LayerSourceType.textOSD:
      // Source 0 is a text that no template has made.
      return sourceId === 0 ? { name: '' } : device.osdTemplateList.find(({ id }) => id === sourceId);
    case LayerSourceType.PGM:
    case LayerSourceType.PVW: {
      const screen = findScreen(device, sourceId);
      return screen && { name: screen.name, size: screen.mosaic.window };
    }
    default:
      return { name: '' };
  }
}

export const requireSource = (device: SourceHost, source: SourceReference) =>
  findSource(device, source) ?? refuse(`no source ${source.sourceId} of type ${source.sourceType}`);

/** Gives a layer its source, or the backup that runs in its place. A source that is gone leaves the layer empty. */
export function setLayerSource(
  device: SourceHost,
  layer: LayerRecord,
  { sourceId, sourceType }: SourceReference,
): void {
  const facts = findSource(device, { sourceId, sourceType });
  const primary = facts ? { sourceId, sourceType } : { ...NO_SOURCE };
  const shown = getSourceInUse(device, primary);
  const { name = '', connectorType } = findSource(device, shown) ?? {};
  layer.source.primary = primary;
  const relation = shown.sourceType === LayerSourceType.IPC ? { relationId: CAMERA_DECODER } : {};
  layer.source.general = { ...shown, sourceName: name, connectorType, ...relation };
  layer.general.capacity = facts?.capacity ?? ConnectorCapacity.SL;
}

/** The layers that show the source or have asked for it. */
export const listLayersOfSource = ({ layerList }: { layerList: LayerRecord[] }, wanted: SourceReference) =>
  layerList.filter(({ source }) => [source.general, source.primary].some((shown) => isSameSource(shown, wanted)));

function describeInput(input: InterfaceRecord | undefined): SourceFacts | undefined {
  if (!input) return undefined;
  const { type, capacity } = input.auxiliaryInfo.connectorInfo;
  return { name: input.general.name, size: input.actualThumbTiming, connectorType: type, capacity };
}

function describeCrop(device: SourceHost, cropId: number): SourceFacts | undefined {
  const record = findCrop(device, cropId);
  const whole = describeInput(findSourceInput(device, LayerSourceType.crop, cropId));
  if (!record || !whole?.size) return undefined;
  const width = Math.round((whole.size.width * record.crop.widthRatio) / RATIO_SCALE);
  const height = Math.round((whole.size.height * record.crop.heightRatio) / RATIO_SCALE);
  return { ...whole, name: record.name, size: { width, height } };
}
