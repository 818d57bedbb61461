import type { Size } from '../../../common/geometry/shapes';
import { getCroppedInterfaceThumbSize } from '../../device/connectors/interfaceState';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { cropSize } from '../../device/geometry/cropSize';
import { LayerSourceType } from '../../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../foundation/types/layer';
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

/** The sources that are a picture of an input. Only these can be cropped, and have a colour picked from them. */
const INPUT_SOURCE_TYPES: readonly LayerSourceType[] = [
  ...[LayerSourceType.input, LayerSourceType.crop, LayerSourceType.internal],
  ...[LayerSourceType.UDisk, LayerSourceType.splice],
];

/** The size of a layer's source before the layer's own crop. Gives nothing for what is no input or has no known size. */
export function findCroppableSize({ sn, source }: Pick<EditorLayer, 'sn' | 'source'>): Size | undefined {
  const size = INPUT_SOURCE_TYPES.includes(source.general.sourceType) ? findSourceSize(sn, source.general) : undefined;
  return size?.width && size.height ? size : undefined;
}

const readInputs = (sn: string) => readDeviceInterfaceList(sn).map(withOriginSignal);

/** Nothing for a source that is not there, and for kinds that have no size of their own. */
export function findSourceSize(sn: string, { sourceId, sourceType }: SourceReference): Size | undefined {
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
            .map((cropInfo) => getCroppedInterfaceThumbSize({ actualThumbTiming, cropInfo })),
        )
        .at(-1);
    case LayerSourceType.PVW:
    case LayerSourceType.PGM:
      return readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId)?.mosaic.window;
    default:
      return undefined;
  }
}
