import type { Size } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { LayerSourceType } from '../../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../foundation/types/layer';
import type { CropRatios } from '../../foundation/types/source';
import type { EditorLayer } from '../editorTypes';

const MIN_SOURCE_SIZE = 64;

/**
 * The size of the picture that a layer shows, after the layer's own crop. A source of unknown size counts as large as
 * the layer's window.
 */
export function getLayerSourceSize({ sn, source, crop, window }: EditorLayer) {
  const whole = findSourceSize(sn, source.general);
  const known = whole?.width && whole.height ? whole : undefined;
  const { width, height } = (known && crop?.enable ? cropSize(known, crop, MIN_SOURCE_SIZE) : known) ?? window;
  return { sourceWidth: width, sourceHeight: height };
}

const readInputs = (sn: string) => readDeviceInterfaceList(sn).map(withOriginSignal);

function findSourceSize(sn: string, { sourceId, sourceType }: SourceReference): Size | undefined {
  switch (sourceType) {
    case LayerSourceType.BKG:
    case LayerSourceType.Logo:
      return readDevicePictureList(sn).find(({ pictureId }) => pictureId === sourceId)?.general;
    case LayerSourceType.input:
    case LayerSourceType.internal:
    case LayerSourceType.noSource:
    case LayerSourceType.UDisk:
    case LayerSourceType.splice:
      return readInputs(sn).find(({ interfaceId }) => interfaceId === sourceId)?.actualThumbTiming;
    case LayerSourceType.crop:
      return readInputs(sn)
        .flatMap(({ crops, actualThumbTiming }) =>
          (crops ?? [])
            .filter(({ cropId }) => cropId === sourceId)
            .map(({ crop }) => cropSize(actualThumbTiming, crop, 0)),
        )
        .at(-1);
    case LayerSourceType.PVW:
    case LayerSourceType.PGM:
      return readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId)?.mosaic.window;
    default:
      return undefined;
  }
}

export const cropSize = ({ width, height }: Size, { widthRatio, heightRatio }: CropRatios, least: number): Size => ({
  width: Math.max(Math.round((width * widthRatio) / RATIO_SCALE), least),
  height: Math.max(Math.round((height * heightRatio) / RATIO_SCALE), least),
});
