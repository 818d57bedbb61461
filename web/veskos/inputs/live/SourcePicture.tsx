import { useEffect, useRef, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { usePictureUrl } from '../../device/pictures/usePictureUrl';
import { isPictureSourceType } from '../../device/sources/sourceKinds';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { SourceReference } from '../../foundation/types/layer';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { followVideoFrames } from './followVideoFrames';
import { findLivePicture, type LivePicture, liveStreamsAtom } from './livePictures';
import { echoObstaclesAtom, findPictureObstacle, openEchoConnect } from './VideoEchoManager';
import './sourcePicture.css';

interface SourcePictureProps extends SourceReference {
  sn: string;
  /** Whether a picture of the gallery fills its place, cut where it has another shape. Otherwise it is shown whole. */
  isFilling?: boolean;
}

/** How long a picture that could not be fetched is left alone. */
const RETRY_MS = 15_000;

/** Fills its parent with the source's live picture or that of the gallery, or else says why there is none. */
export function SourcePicture({ isFilling, ...source }: SourcePictureProps) {
  const url = usePictureUrl(source.sn, isPictureSourceType(source.sourceType) ? source.sourceId : undefined);
  const [failedUrl, setFailedUrl] = useState<string>();
  useEffect(() => {
    const retry = failedUrl && setTimeout(() => setFailedUrl(undefined), RETRY_MS);
    return () => clearTimeout(retry);
  }, [failedUrl]);
  return url && url !== failedUrl ? (
    <img
      src={url}
      alt=""
      draggable={false}
      decoding="async"
      loading="lazy"
      style={{ display: 'block', width: '100%', height: '100%', objectFit: isFilling ? 'cover' : 'contain' }}
      onError={() => setFailedUrl(url)}
    />
  ) : (
    <InputPicture {...source} />
  );
}

function InputPicture({ sn, sourceType, sourceId }: SourcePictureProps) {
  const formatMessage = useFormatMessage();
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isInView, setInView] = useState(false);
  const source = { sourceType, sourceId };
  const isLive = useAtomValue(liveStreamsAtom).length > 0 && findLivePicture(sn, source) !== undefined;
  useAtomValue(echoObstaclesAtom);
  const { sn: originSn } = findPictureOrigin(sn, source);
  const cropSn = sourceType === LayerSourceType.crop ? sn : undefined;
  const crop = useDeviceValue(cropSn, DeviceStoreKey.interfaceList, () => findPictureOrigin(sn, source).crop);

  useEffect(() => {
    const observer = new IntersectionObserver((entries) => setInView(entries.at(-1)?.isIntersecting ?? false));
    if (canvas.current) observer.observe(canvas.current);
    return () => observer.disconnect();
  }, []);

  useEffect(() => (isInView ? openEchoConnect(originSn) : undefined), [isInView, originSn]);

  useEffect(
    () => (isInView && canvas.current ? followPicture(canvas.current, sn, { sourceType, sourceId }) : undefined),
    // The crop is a dependency because it can be changed while its picture is shown.
    [isInView, sn, sourceType, sourceId, crop],
  );

  return (
    <span className="input-picture">
      <canvas ref={canvas} width={1} height={1} />
      {isInView && !isLive && <small>{formatMessage({ id: findPictureObstacle(sn, source) })}</small>}
    </span>
  );
}

/**
 * Draws a source's live picture on a canvas for as long as there is one. Gives the function that ends it. It hears of
 * the streams without the view: on a slow page a view may be drawn so late that an old picture passes for a live one.
 */
function followPicture(canvas: HTMLCanvasElement, sn: string, source: SourceReference): () => void {
  let shown: LivePicture | undefined;
  let stop = () => {};
  function follow(): void {
    const picture = findLivePicture(sn, source);
    // The frame of a crop or a camera is worked out anew each time.
    if (picture?.video === shown?.video && isEqual(picture?.frame, shown?.frame)) return;
    shown = picture;
    stop();
    stop = picture ? copyFrames(picture, canvas) : () => {};
  }
  const stopFollowing = liveStreamsAtom.subscribe(follow);
  follow();
  return () => {
    stopFollowing();
    stop();
  };
}

/**
 * Draws each new frame of a live picture. Gives the function that ends it and clears the canvas. A crop or a camera may
 * end within a pixel of the video, and nothing of what lies beside it there is drawn.
 */
function copyFrames({ video, frame }: LivePicture, canvas: HTMLCanvasElement): () => void {
  const { x, y, width, height } = frame;
  canvas.width = Math.ceil(width);
  canvas.height = Math.ceil(height);
  const context = canvas.getContext('2d');
  const stop = followVideoFrames(video, (whole) =>
    context?.drawImage(whole, x, y, width, height, 0, 0, canvas.width, canvas.height),
  );
  return () => {
    stop();
    context?.clearRect(0, 0, canvas.width, canvas.height);
  };
}
