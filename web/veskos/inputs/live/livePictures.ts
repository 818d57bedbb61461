import type { Rectangle } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import { LayerSourceType } from '../../foundation/enums/source';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { EchoLayoutEntry } from '../../foundation/types/echo';
import type { SourceReference } from '../../foundation/types/layer';

/** A preview stream that is playing. Its picture shows many sources of one device. */
export interface LiveStream {
  sn: string;
  video: HTMLVideoElement;
  layout: readonly EchoLayoutEntry[];
}

export interface LivePicture {
  video: HTMLVideoElement;
  /** The source's part of the video, in its pixels. */
  frame: Rectangle;
}

/** A stream is listed from its first picture until it breaks off, so that no standing picture passes for a live one. */
export const liveStreamsAtom = createAtom<readonly LiveStream[]>('live-streams', []);

/** Ask again whenever `liveStreamsAtom` changes. Without one, draw the stand-in. */
export function findLivePicture(sn: string, { sourceType, sourceId }: SourceReference): LivePicture | undefined {
  for (const { sn: own, video, layout } of liveStreamsAtom.get()) {
    const entry =
      own === sn && layout.find(({ source }) => source.sourceType === sourceType && source.sourceId === sourceId);
    if (entry) return { video, frame: entry.window };
  }
  return sourceType === LayerSourceType.crop ? findCropPicture(sn, sourceId) : undefined;
}

/** A crop has no window of its own in a stream: it is a part of its input's. */
function findCropPicture(sn: string, cropId: number): LivePicture | undefined {
  const record = readDeviceInterfaceList(sn)
    .flatMap(({ crops }) => crops ?? [])
    .find((crop) => crop.cropId === cropId);
  const whole = record && findLivePicture(sn, { ...record.cropIdObj, sourceType: LayerSourceType.input });
  if (!whole) return undefined;
  const { x, y, width, height } = whole.frame;
  const { xRatio, yRatio, widthRatio, heightRatio } = record.crop;
  const frame = {
    x: x + (width * xRatio) / RATIO_SCALE,
    y: y + (height * yRatio) / RATIO_SCALE,
    width: (width * widthRatio) / RATIO_SCALE,
    height: (height * heightRatio) / RATIO_SCALE,
  };
  return { ...whole, frame };
}
