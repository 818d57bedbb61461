import type { Size } from '../../../common/geometry/shapes';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { findSourceSize as findSize, getLayerSourceSize as getSize } from '../../device/sources/sourceSize';
import { LayerSourceType } from '../../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';

const sourcesOf = (sn: string) => ({
  readInputs: () => readDeviceInterfaceList(sn).map(withOriginSignal),
  readScreens: () => readDeviceScreenList(sn),
  readPictures: () => readDevicePictureList(sn),
});

export const findSourceSize = (sn: string, source: SourceReference) => findSize(source, sourcesOf(sn));

export const getLayerSourceSize = (layer: EditorLayer) => getSize(layer, sourcesOf(layer.sn));

/** Gives the size of what a layer shows. Gives nothing while that is unknown, as without a signal. */
export function findShownSize(layer: EditorLayer): Size | undefined {
  const whole = findSourceSize(layer.sn, layer.source.general);
  const { sourceWidth: width, sourceHeight: height } = getLayerSourceSize(layer);
  return whole?.width && whole.height ? { width, height } : undefined;
}

/** The sources that are a picture of an input. Only these can be cropped, and have a colour picked from them. */
const INPUT_SOURCE_TYPES: readonly LayerSourceType[] = [
  ...[LayerSourceType.input, LayerSourceType.crop, LayerSourceType.internal],
  ...[LayerSourceType.UDisk, LayerSourceType.splice],
];

/** Gives an input without a signal the size that it was set to. */
function withSetSize(input: InterfaceRecord): InterfaceRecord {
  const { width, height } = input.actualThumbTiming;
  return width && height ? input : { ...input, actualThumbTiming: input.presetThumbTiming };
}

/**
 * Gives the size of a layer's source before the layer's own crop. A lost signal does not change it, so that a crop can
 * still be set and removed. Gives nothing for what is no input or has no known size.
 */
export function findCroppableSize({ sn, source }: Pick<EditorLayer, 'sn' | 'source'>): Size | undefined {
  if (!INPUT_SOURCE_TYPES.includes(source.general.sourceType)) return undefined;
  const sources = sourcesOf(sn);
  const size = findSize(source.general, { ...sources, readInputs: () => sources.readInputs().map(withSetSize) });
  return size?.width && size.height ? size : undefined;
}
