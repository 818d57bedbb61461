// Finds where a source is to be seen in the preview streams of its device.
import type { Rectangle } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import { LayerSourceType } from '../../foundation/enums/source';
import type { EchoEntry, EchoLayoutEntry } from '../../foundation/types/echo';
import type { CropRatios } from '../../foundation/types/source';

/** A source. Its kind is a number, because the pages do not number all kinds alike. */
interface SourceReference {
  sourceType: number;
  sourceId: number;
}

/** The part of a layer that tells which camera it shows. A decoder shows one channel of several. */
interface CameraLayer {
  source: { general: SourceReference & { relationId?: number } };
}

/**
 * Finds the part of a preview stream that shows a source, in pixels of the stream. A camera never gets a window that it
 * shares with others.
 */
export const findWindowInStream = (layout: readonly EchoLayoutEntry[], { sourceType, sourceId }: SourceReference) =>
  (sourceType === LayerSourceType.IPC
    ? (findCameraCell(layout, { sourceId }) ?? findEntry(layout.filter(isWhole), { sourceType, sourceId }))
    : findEntry(layout, { sourceType, sourceId })
  )?.window;

/**
 * The window that shows a source, and the stream in which it lies. Cameras can share a window, so theirs is found by
 * the channel and the decoder of the layer that shows them. Without a layer, any decoder will do.
 */
export function findEchoWindow(
  sourceType: number,
  sourceId: number,
  streams: readonly Pick<EchoEntry, 'index' | 'echoLayout'>[] = [],
  layer?: CameraLayer,
): (EchoLayoutEntry & { streamId: number }) | undefined {
  const shown = layer?.source.general;
  const find = (findIn: (layout: readonly EchoLayoutEntry[]) => EchoLayoutEntry | undefined) => {
    for (const { index, echoLayout } of streams) {
      const entry = findIn(echoLayout);
      if (entry) return { ...entry, streamId: index };
    }
    return undefined;
  };
  if (sourceType === LayerSourceType.IPC && shown?.sourceType === LayerSourceType.IPC) {
    // The cells of all streams come first, because a window can have the number of a decoder.
    return (
      find((layout) => findCameraCell(layout, shown)) ??
      find((layout) => findEntry(layout.filter(isWhole), { sourceType, sourceId }))
    );
  }
  return find(
    (layout) =>
      findEntry(layout, { sourceType, sourceId }) ??
      (sourceType === LayerSourceType.IPC ? findCameraCell(layout, { sourceId }) : undefined),
  );
}

export const cutOut = ({ x, y, width, height }: Rectangle, crop: CropRatios): Rectangle => ({
  x: x + (width * crop.xRatio) / RATIO_SCALE,
  y: y + (height * crop.yRatio) / RATIO_SCALE,
  width: (width * crop.widthRatio) / RATIO_SCALE,
  height: (height * crop.heightRatio) / RATIO_SCALE,
});

const findEntry = (layout: readonly EchoLayoutEntry[], { sourceType, sourceId }: SourceReference) =>
  layout.find(({ source }) => source.sourceType === sourceType && source.sourceId === sourceId);

/** A camera that has its window to itself is found like any other source. */
const isWhole = ({ source }: EchoLayoutEntry) => !source.ipcLayout?.length;

const findCameraCell = (
  layout: readonly EchoLayoutEntry[],
  { sourceId, relationId }: Pick<CameraLayer['source']['general'], 'sourceId' | 'relationId'>,
) =>
  layout
    .flatMap(listCameraCells)
    .find(({ channelId, decodeId }) => channelId === sourceId && decodeId === (relationId ?? decodeId));

/** Lists the cells of the cameras in a window. They fill it row by row, in the smallest square grid that holds them. */
function listCameraCells(entry: EchoLayoutEntry) {
  const { source, window } = entry;
  const cells = (source.sourceType === LayerSourceType.IPC && source.ipcLayout) || [];
  const columns = Math.ceil(Math.sqrt(cells.length));
  const [width, height] = [window.width / columns, window.height / columns];
  return cells.map((cell, at) => {
    const [x, y] = [window.x + (at % columns) * width, window.y + Math.floor(at / columns) * height];
    return { ...entry, ...cell, window: { x, y, width, height } };
  });
}
