import type { Rectangle } from '../../../common/geometry/shapes';

/** Gives the style that puts an absolutely positioned element into this rectangle. */
export const toBoxStyle = ({ x, y, width, height }: Rectangle) => ({ left: x, top: y, width, height });
