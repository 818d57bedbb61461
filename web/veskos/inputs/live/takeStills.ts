import {
  type DeviceStills,
  listWantedStills,
  type StreamStill,
  sourceStillsAtom,
} from '../../device/echo/sourceStills';
import { liveStreamsAtom } from './livePictures';
import { findEchoObstacle, openEchoConnect } from './VideoEchoManager';

const CHECK_EVERY_MS = 2000;
/** How often a still is renewed from a stream that plays anyway. */
const RENEW_MS = 10_000;
/** How often a still is renewed when its stream has to be opened for that. */
const FETCH_MS = 30_000;
const FETCH_TIMEOUT_MS = 8000;
/** The age at which a still is dropped. An older one would pass for what a source shows now. */
const MAX_AGE_MS = 90_000;
/** How well a still is kept. It is only shown small. */
const QUALITY = 0.8;

/**
 * Keeps the stills of all devices new that a view wants, with one stream more than play anyway. Gives the function that
 * ends it.
 */
export function startStills(): () => void {
  let visit: { sn: string; sinceMs: number; leave(): void } | undefined;
  /** When each device had its last turn. One whose stream never comes must not keep the others waiting. */
  const turnsMs = new Map<string, number>();

  const timer = setInterval(() => {
    if (document.hidden) return;
    const nowMs = performance.now();
    const ageOf = (sn: string) => nowMs - (sourceStillsAtom.get()[sn]?.takenAtMs ?? Number.NEGATIVE_INFINITY);
    const wanted = listWantedStills();
    for (const sn of wanted) if (ageOf(sn) > RENEW_MS) void takeStills(sn, nowMs);
    dropOld(nowMs);

    if (visit && (ageOf(visit.sn) < RENEW_MS || nowMs - visit.sinceMs > FETCH_TIMEOUT_MS)) {
      visit.leave();
      visit = undefined;
    }
    const [next] = wanted
      .filter((sn) => ageOf(sn) > FETCH_MS && !findEchoObstacle(sn))
      .sort((a, b) => (turnsMs.get(a) ?? 0) - (turnsMs.get(b) ?? 0));
    if (visit || !next) return;
    turnsMs.set(next, nowMs);
    visit = { sn: next, sinceMs: nowMs, leave: openEchoConnect(next) };
  }, CHECK_EVERY_MS);

  return () => {
    clearInterval(timer);
    visit?.leave();
  };
}

async function takeStills(sn: string, takenAtMs: number): Promise<void> {
  const live = liveStreamsAtom.get().filter((stream) => stream.sn === sn);
  const taken = await Promise.all(
    live.map(async ({ video, layout }) => {
      const picture = await keepPicture(video);
      return picture && { ...picture, layout };
    }),
  );
  const streams = taken.filter((still) => still !== undefined);
  if (streams.length > 0) show({ ...sourceStillsAtom.get(), [sn]: { takenAtMs, streams } });
}

/**
 * Keeps what a video shows as a file that any number of views can show. Gives nothing for a video that has none yet.
 */
async function keepPicture(video: HTMLVideoElement): Promise<Omit<StreamStill, 'layout'> | undefined> {
  const { videoWidth: width, videoHeight: height } = video;
  if (!width || !height) return undefined;
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d', { alpha: false })?.drawImage(video, 0, 0);
  const image = new Image();
  image.src = URL.createObjectURL(await canvas.convertToBlob({ type: 'image/jpeg', quality: QUALITY }));
  try {
    // A view that changes to a picture which has not been decoded would be blank for a moment.
    await image.decode();
    return { image, width, height };
  } catch {
    URL.revokeObjectURL(image.src);
    return undefined;
  }
}

/** Shows these stills, and lets go of those that they replace. */
function show(stills: Readonly<Record<string, DeviceStills | undefined>>): void {
  const old = sourceStillsAtom.get();
  sourceStillsAtom.set(stills);
  for (const [sn, replaced] of Object.entries(old)) {
    if (replaced !== stills[sn]) for (const { image } of replaced?.streams ?? []) URL.revokeObjectURL(image.src);
  }
}

function dropOld(nowMs: number): void {
  const known = Object.entries(sourceStillsAtom.get());
  const young = known.filter(
    ([sn, stills]) => stills && nowMs - stills.takenAtMs < MAX_AGE_MS && !findEchoObstacle(sn),
  );
  if (young.length < known.length) show(Object.fromEntries(young));
}
