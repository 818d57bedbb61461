import type { Size } from '../../../common/geometry/shapes';

type Picture = Size & { interlaced?: number };

/** A size as every page writes it, such as "1920 × 1080", with an "i" for an interlaced picture. */
export const formatSize = ({ width, height, interlaced }: Picture) => `${width} × ${height}${interlaced ? 'i' : ''}`;

/** A frame rate as every page writes it, such as "59.94 Hz". */
export const formatHertz = (hertz: number) => `${hertz} Hz`;

/** Size and frame rate of a picture, such as "1920 × 1080i · 50 Hz". */
export const formatTiming = ({ frame, ...picture }: Picture & { frame: number }) =>
  `${formatSize(picture)} · ${formatHertz(frame)}`;
