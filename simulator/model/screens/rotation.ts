import type { Size } from '../../../web/common/geometry/shapes';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import { refuse } from '../Refusal';

/** The largest width and height that can be rotated, in pixels. The feature description says the same. */
export const MAX_ROTATED_LENGTH = 4096;

export function requireRotatable(interfaceId: number, { width, height }: Size): void {
  if (Math.max(width, height) > MAX_ROTATED_LENGTH) refuse(`output ${interfaceId} is too large to be rotated`);
}

/** Whether an output stands on its side, so that its width on the wall is the height of its picture. */
export const standsOnSide = ({ rotate }: MosaicOutput) => Boolean(rotate?.enable) && (rotate?.angle ?? 0) % 180 !== 0;
