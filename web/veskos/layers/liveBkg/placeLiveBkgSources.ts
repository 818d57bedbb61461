import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { isPictureSourceType, isScreenSource } from '../../device/sources/sourceKinds';
import { getSourceName } from '../../device/sources/sourceName';
import { LayerSourceType, LiveBkgType } from '../../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { LiveBkgSource } from '../../foundation/types/source';
import { findSourceSize } from '../lookups/sourceSize';
import { getLiveBkgLayerKey } from './editLiveBkg';
import { getLiveBkgKeeper, type KeptLiveBkg } from './liveBkgEditStore';

type LiveBkgScreen = Pick<ScreenRecord, 'mosaic' | 'snList'>;

export interface PlacedLiveBkgSource {
  /** A key that is unique within the live background. */
  key: number;
  /** The device that shows the source. */
  sn: string;
  source: SourceReference;
  /** The name of the source, which is empty when the source is gone. */
  name: string;
  /** The place in device pixels of the screen. */
  window: Rectangle;
  /** The share of the source for which the window has room, from 0 to 1. */
  part: Rectangle;
}

const WHOLE: Rectangle = { x: 0, y: 0, width: 1, height: 1 };

/** Fits a whole picture into a rectangle, as large as it can be and in the middle. */
export function fitContainRect(source: Size, rect: Rectangle): Rectangle {
  const scale = Math.min(rect.width / source.width, rect.height / source.height);
  const [width, height] = [Math.round(source.width * scale), Math.round(source.height * scale)];
  return {
    x: rect.x + Math.round((rect.width - width) / 2),
    y: rect.y + Math.round((rect.height - height) / 2),
    width,
    height,
  };
}

/** Finds the output of an entry. It is named by id alone, and of several devices the keeper's own output is meant. */
const findLiveBkgOutput = (
  { mosaic }: LiveBkgScreen,
  keeper: string,
  id: number,
): OnDevice<MosaicOutput> | undefined => {
  const found = mosaic.outputs.filter(({ interfaceId }) => interfaceId === id);
  return found.find(({ sn }) => sn === keeper) ?? found[0];
};

/** Finds the name that the source has today. */
export function findLiveBkgSourceName(sn: string, { sourceId, sourceType }: SourceReference): string {
  if (isPictureSourceType(sourceType))
    return readDevicePictureList(sn).find(({ pictureId }) => pictureId === sourceId)?.general.name ?? '';
  if (isScreenSource(sourceType))
    return readDeviceScreenList(sn).find(({ screenId }) => screenId === sourceId)?.general.name ?? '';
  return getSourceName(readDeviceInterfaceList(sn).map(withOriginSignal), sourceId, sourceType);
}

/**
 * Lays the sources of a live background on their outputs, or the only one over the whole screen. A picture is shown
 * whole, and any other source pixel for pixel from the upper left corner.
 */
export function placeLiveBkgSources(item: KeptLiveBkg, screen: LiveBkgScreen): PlacedLiveBkgSource[] {
  const outputs = screen.mosaic.outputs
    .map(getOutputVisibleRect)
    .filter(({ width, height }) => width > 0 && height > 0);
  if (outputs.length === 0) return [];
  const keeper = getLiveBkgKeeper(item, screen.snList);
  if (item.type === LiveBkgType.screen) {
    return item.sourceList.slice(0, 1).map((source) => place(item, source, keeper, getBoundingRect(outputs)));
  }
  return item.sourceList.flatMap((source) => {
    const output = findLiveBkgOutput(screen, keeper, source.outputId);
    return output ? place(item, source, output.sn, getOutputVisibleRect(output)) : [];
  });
}

function place(item: KeptLiveBkg, entry: LiveBkgSource, sn: string, rect: Rectangle): PlacedLiveBkgSource {
  const source = { sourceId: entry.id, sourceType: entry.type };
  const size = findSourceSize(sn, source);
  const isKnown = size !== undefined && size.width > 0 && size.height > 0;
  const placed = { key: getLiveBkgLayerKey(item, entry), sn, source, name: findLiveBkgSourceName(sn, source) };
  if (!isKnown) return { ...placed, window: rect, part: WHOLE };
  if (source.sourceType === LayerSourceType.BKG) return { ...placed, window: fitContainRect(size, rect), part: WHOLE };
  const [width, height] = [Math.min(size.width, rect.width), Math.min(size.height, rect.height)];
  return {
    ...placed,
    window: { ...rect, width, height },
    part: { x: 0, y: 0, width: width / size.width, height: height / size.height },
  };
}
