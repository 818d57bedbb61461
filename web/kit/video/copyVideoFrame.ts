/**
 * Copies the current picture of a video. Views take their parts from such a copy, since a browser without a graphics
 * card converts the whole video for whoever asks it.
 */
export function copyVideoFrame(video: HTMLVideoElement, frame: HTMLCanvasElement): void {
  const { videoWidth: width, videoHeight: height } = video;
  // A stream that has just ended has no size. Its last picture stays until the views hear of the end.
  if (width === 0 || height === 0) return;
  if (frame.width !== width || frame.height !== height) Object.assign(frame, { width, height });
  frame.getContext('2d', { alpha: false })?.drawImage(video, 0, 0);
}
