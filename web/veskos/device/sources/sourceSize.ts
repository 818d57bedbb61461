import type { Size } from '../../../common/geometry/shapes';
import { LayerSourceType } from '../../foundation/enums/source';
import { CROP_MIN_SIZE } from '../../foundation/tables/canvasLimits';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { getCroppedInterfaceThumbSize } from '../connectors/interfaceState';
import { cropSize } from '../geometry/cropSize';

/** The lists of a device that contain the sizes of its sources. Each is read only when it is needed. */
export interface SizedSources {
  /** Reads the inputs. A shared input has the signal of the device into which it is plugged. */
  readInputs(): readonly Pick<InterfaceRecord, 'interfaceId' | 'actualThumbTiming' | 'crops'>[];
  readScreens(): readonly Pick<DeviceScreenInfo, 'screenId' | 'mosaic'>[];
  readPictures(): readonly { pictureId: number; general: Size }[];
}

/** Finds the size of a source. Gives nothing for a missing source and for kinds that have no size of their own. */
export function findSourceSize(
  { sourceId, sourceType }: SourceReference,
  { readInputs, readScreens, readPictures }: SizedSources,
): Size | undefined {
  switch (sourceType) {
    case LayerSourceType.BKG:
    case LayerSourceType.Logo:
      return readPictures().find(({ pictureId }) => pictureId === sourceId)?.general;
    case LayerSourceType.input:
    case LayerSourceType.internal:
    case LayerSourceType.noSource:
    case LayerSourceType.UDisk:
    case LayerSourceType.splice:
      return readInputs().find(({ interfaceId }) => interfaceId === sourceId)?.actualThumbTiming;
    case LayerSourceType.crop:
      return readInputs()
        .flatMap(({ crops, actualThumbTiming }) =>
          (crops ?? [])
            .filter(({ cropId }) => cropId === sourceId)
            .map((cropInfo) => getCroppedInterfaceThumbSize({ actualThumbTiming, cropInfo })),
        )
        .at(-1);
    case LayerSourceType.PVW:
    case LayerSourceType.PGM:
      return readScreens().find(({ screenId }) => screenId === sourceId)?.mosaic.window;
    default:
      return undefined;
  }
}

/**
 * Gives the size of the picture that a layer shows, after the layer's own crop. A source of unknown size counts as
 * large as the layer's window.
 */
export function getLayerSourceSize(
  { source, crop, window }: Pick<LayerRecord, 'source' | 'crop' | 'window'>,
  sources: SizedSources,
) {
  const whole = findSourceSize(source.general, sources);
  const known = whole?.width && whole.height ? whole : undefined;
  const { width, height } = (known && crop?.enable ? cropSize(known, crop, CROP_MIN_SIZE) : known) ?? window;
  return { sourceWidth: width, sourceHeight: height };
}
