import { copyVideoFrame } from '../../../kit/video/copyVideoFrame';

/** How often all live pictures move on together. The streams run at 25 frames a second, each in a step of its own. */
const INTERVAL_MS = 35;
const CALM_INTERVAL_MS = 250;

type OnFrame = (frame: HTMLCanvasElement) => void;

interface Followed {
  frame: HTMLCanvasElement;
  followers: Set<OnFrame>;
  request: number;
}

const followed = new Map<HTMLVideoElement, Followed>(); // @owner view
const movedOn = new Set<HTMLVideoElement>(); // @owner view
let lastTimeMs = 0;
let isCalm = false;

/**
 * Live pictures move on less often while this is set. A hand that drags something needs the time to draw: without a
 * graphics card, one frame of all pictures takes longer than many steps of the drag.
 */
export function setLivePicturesCalm(wanted: boolean): void {
  isCalm = wanted;
}

/**
 * Calls at once and for each new frame of a live video, and gives the function that ends this. All views take parts of
 * one copy of the frame.
 */
export function followVideoFrames(video: HTMLVideoElement, onFrame: OnFrame): () => void {
  const entry = followed.get(video) ?? follow(video);
  entry.followers.add(onFrame);
  onFrame(entry.frame);
  return () => {
    entry.followers.delete(onFrame);
    if (entry.followers.size > 0 || followed.get(video) !== entry) return;
    video.cancelVideoFrameCallback(entry.request);
    followed.delete(video);
    movedOn.delete(video);
  };
}

function follow(video: HTMLVideoElement): Followed {
  function note(timeMs: number): void {
    entry.request = video.requestVideoFrameCallback(note);
    movedOn.add(video);
    moveOnTogether(timeMs);
  }
  const request = video.requestVideoFrameCallback(note);
  const entry: Followed = { frame: document.createElement('canvas'), followers: new Set(), request };
  followed.set(video, entry);
  copyVideoFrame(video, entry.frame);
  return entry;
}

/**
 * Draws the newest frame of each stream, all at the same moment. Streams that are out of step would otherwise have the
 * page drawn twice as often.
 */
function moveOnTogether(timeMs: number): void {
  // The browser reports all frames before one drawing of the page with the same time.
  if (timeMs !== lastTimeMs && timeMs - lastTimeMs < (isCalm ? CALM_INTERVAL_MS : INTERVAL_MS)) return;
  lastTimeMs = timeMs;
  for (const video of movedOn) {
    const { frame, followers } = followed.get(video) ?? {};
    if (!frame || !followers) continue;
    copyVideoFrame(video, frame);
    for (const onFrame of followers) onFrame(frame);
  }
  movedOn.clear();
}
