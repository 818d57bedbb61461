import type { CUTOUT, RGB } from '../../api/contract/records/commonShapes';
import type { Of } from '../../api/contract/records/shape';
import type { InterfaceRecord } from './interface';

export type KeyColour = Of<typeof RGB>;

/** The colour that was picked from the source's picture, with its position in pixels. */
export type PickedPoint = Pick<CutoutSettings['cursor'], 'pos' | 'color'>;

export type CutoutSettings = Of<typeof CUTOUT>;
export type InputImageQuality = NonNullable<InterfaceRecord['imageQuality']>;
