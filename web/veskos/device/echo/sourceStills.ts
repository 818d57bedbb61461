// Keeps recent pictures of sources, which small pictures of screens and presets show. There are too many of these to
// play the streams of all their devices.

import type { Rectangle } from '../../../common/geometry/shapes';
import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import type { EchoLayoutEntry } from '../../foundation/types/echo';
import type { SourceReference } from '../../foundation/types/layer';
import { findPictureOrigin } from '../connectors/pictureOrigin';
import { cutOut, findWindowInStream } from './echoWindow';

/** One preview stream of a device, as it looked a short while ago. */
export interface StreamStill {
  /** The picture as a file of this page. Holding the image keeps it decoded. */
  image: HTMLImageElement;
  width: number;
  height: number;
  layout: readonly EchoLayoutEntry[];
}

export interface DeviceStills {
  takenAtMs: number;
  streams: readonly StreamStill[];
}

/** The stills of each device, by serial number. They are dropped when they get old. */
export const sourceStillsAtom = ownedBy(
  'device',
  createAtom<Readonly<Record<string, DeviceStills | undefined>>>('source-stills', {}),
);

/** How many views want stills of a device now, by serial number. @owner view */
const wishes = new Map<string, number>();

export const listWantedStills = () => [...wishes.keys()];

/** Asks for stills of a device, for as long as a view shows them. Gives the function that ends this. */
export function wantStills(sn: string): () => void {
  wishes.set(sn, (wishes.get(sn) ?? 0) + 1);
  return () => {
    const left = (wishes.get(sn) ?? 1) - 1;
    if (left > 0) wishes.set(sn, left);
    else wishes.delete(sn);
  };
}

export function findSourceStill(
  sn: string,
  source: SourceReference,
): { still: StreamStill; frame: Rectangle } | undefined {
  const origin = findPictureOrigin(sn, source);
  for (const still of sourceStillsAtom.get()[origin.sn]?.streams ?? []) {
    const frame = findWindowInStream(still.layout, origin.source);
    if (frame) return { still, frame: origin.crop ? cutOut(frame, origin.crop) : frame };
  }
  return undefined;
}
