import { LayerSourceType } from '../../foundation/enums/source';
import { fnv1a32 } from '../../foundation/ids/fnv1a32';
import type { SourceReference } from '../../foundation/types/layer';

/** A gradient from the upper left to the lower right corner, in CSS colours. */
export interface StandInPicture {
  from: string;
  to: string;
}

/** Steps of this angle keep neighbouring ids far apart in hue. */
const GOLDEN_ANGLE = 137.508;
const NO_SOURCE: StandInPicture = { from: 'hsl(0, 0%, 16%)', to: 'hsl(0, 0%, 8%)' };

/**
 * Gives the picture that is drawn in place of a source without a live picture. A source has the same one wherever it is
 * shown.
 */
export function getStandInPicture(sn: string, { sourceType, sourceId }: SourceReference): StandInPicture {
  if (sourceType === LayerSourceType.empty || sourceType === LayerSourceType.noSource) return NO_SOURCE;
  const hue = Math.round(fnv1a32(`${sn} ${sourceType}`) + sourceId * GOLDEN_ANGLE) % 360;
  return { from: `hsl(${hue}, 42%, 40%)`, to: `hsl(${hue}, 32%, 14%)` };
}

export const toCssGradient = ({ from, to }: StandInPicture) => `linear-gradient(to bottom right, ${from}, ${to})`;
