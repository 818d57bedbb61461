import type { Size } from '../../../web/common/geometry/shapes';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import { refuse } from '../Refusal';

/** In pixels, across and down. The feature description says the same. */
export const MAX_ROTATED_LENGTH = 4096;

export function requireRotatable(interfaceId: number, { width, height }: Size): void {
  if (Math.max(width, height) > MAX_ROTATED_LENGTH) refuse(`output ${interfaceId} is too large to be rotated`);
}

/** On the wall its width is then the height of its picture. */
export const standsOnSide = ({ rotate }: MosaicOutput) => Boolean(rotate?.enable) && (rotate?.angle ?? 0) % 180 !== 0;
