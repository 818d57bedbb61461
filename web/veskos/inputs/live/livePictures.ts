import type { Rectangle } from '../../../common/geometry/shapes';
import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { cutOut, findWindowInStream } from '../../device/echo/echoWindow';
import { createAtom } from '../../foundation/stores/atom';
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

/**
 * The preview streams that play now. A stream is listed only while its picture is live, so that no old picture passes
 * for a live one.
 * @owner view
 */
export const liveStreamsAtom = createAtom<readonly LiveStream[]>('live-streams', []);

/**
 * Finds the live picture of a source, which may be another one whenever `liveStreamsAtom` changes. Where there is none,
 * `findPictureObstacle` says why.
 */
export function findLivePicture(sn: string, source: SourceReference): LivePicture | undefined {
  const origin = findPictureOrigin(sn, source);
  // Some devices show a crop in a window of its own.
  const own = origin.sn === sn ? findShown(sn, source) : undefined;
  const whole = own ?? findShown(origin.sn, origin.source);
  return whole && !own && origin.crop ? { ...whole, frame: cutOut(whole.frame, origin.crop) } : whole;
}

function findShown(sn: string, source: SourceReference): LivePicture | undefined {
  for (const { sn: own, video, layout } of liveStreamsAtom.get()) {
    const frame = own === sn && findWindowInStream(layout, source);
    if (frame) return { video, frame };
  }
  return undefined;
}
