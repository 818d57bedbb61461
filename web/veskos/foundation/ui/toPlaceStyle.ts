import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';

/** Puts an element over the part of a picture that it marks. The picture may be shown at any size. */
export function toPlaceStyle(part: Rectangle, picture: Size & Partial<Point>) {
  const toShare = (length: number, whole: number) => `${(100 * length) / whole}%`;
  return {
    left: toShare(part.x - (picture.x ?? 0), picture.width),
    top: toShare(part.y - (picture.y ?? 0), picture.height),
    width: toShare(part.width, picture.width),
    height: toShare(part.height, picture.height),
  };
}
