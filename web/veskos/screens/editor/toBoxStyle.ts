import type { Rectangle } from '../../../common/geometry/shapes';

/** For an element that is positioned absolutely. */
export const toBoxStyle = ({ x, y, width, height }: Rectangle) => ({ left: x, top: y, width, height });
