import { useEffect, useRef, useState } from 'react';
import { usePictureUrl } from '../../device/pictures/usePictureUrl';
import { isPictureSourceType } from '../../device/sources/sourceKinds';
import { getStandInPicture, toCssGradient } from '../../device/sources/standInPicture';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { SourceReference } from '../../foundation/types/layer';
import { followVideoFrames } from './followVideoFrames';
import { findLivePicture, type LivePicture, liveStreamsAtom } from './livePictures';
import { openEchoConnect } from './VideoEchoManager';

interface SourcePictureProps extends SourceReference {
  sn: string;
  /** A picture of the gallery is cut where it has another shape than its place. Otherwise it is shown whole. */
  isFilling?: boolean;
}

/** How long a picture that could not be fetched is left alone. */
const RETRY_MS = 15_000;

/** Fills its parent with the source's live picture or that of the gallery, or else with its stand-in. */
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
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isInView, setInView] = useState(false);
  const streams = useAtomValue(liveStreamsAtom);

  useEffect(() => {
    const observer = new IntersectionObserver((entries) => setInView(entries.at(-1)?.isIntersecting ?? false));
    if (canvas.current) observer.observe(canvas.current);
    return () => observer.disconnect();
  }, []);

  useEffect(() => (isInView ? openEchoConnect(sn) : undefined), [isInView, sn]);

  useEffect(() => {
    const picture = isInView && streams.length > 0 && findLivePicture(sn, { sourceType, sourceId });
    return picture && canvas.current ? copyFrames(picture, canvas.current) : undefined;
  }, [isInView, streams, sn, sourceType, sourceId]);

  const background = toCssGradient(getStandInPicture(sn, { sourceType, sourceId }));
  return (
    <canvas ref={canvas} width={1} height={1} style={{ display: 'block', width: '100%', height: '100%', background }} />
  );
}

/** Gives the function that ends it and clears the canvas. */
function copyFrames({ video, frame }: LivePicture, canvas: HTMLCanvasElement): () => void {
  const { x, y } = frame;
  canvas.width = Math.ceil(frame.width);
  canvas.height = Math.ceil(frame.height);
  const { width, height } = canvas;
  const context = canvas.getContext('2d');
  const stop = followVideoFrames(video, (whole) => context?.drawImage(whole, x, y, width, height, 0, 0, width, height));
  return () => {
    stop();
    context?.clearRect(0, 0, width, height);
  };
}
