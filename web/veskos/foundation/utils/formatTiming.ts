import type { Size } from '../../../common/geometry/shapes';

type Picture = Partial<Size> & { interlaced?: number };

/**
 * A size as every page writes it, such as "1920 × 1080", with an "i" for an interlaced picture. Without a signal a
 * connector has a size of 0, which gives an empty text.
 */
export const formatSize = ({ width, height, interlaced }: Picture) =>
  width && height ? `${width} × ${height}${interlaced ? 'i' : ''}` : '';

/** A frame rate as every page writes it, such as "59.94 Hz". */
export const formatHertz = (hertz: number) => `${hertz} Hz`;

/** Size and frame rate of a picture, such as "1920 × 1080i · 50 Hz". Empty unless both are known. */
export function formatTiming({ frame, ...picture }: Picture & { frame?: number } = {}): string {
  const size = formatSize(picture);
  return size && frame ? `${size} · ${formatHertz(frame)}` : '';
}
