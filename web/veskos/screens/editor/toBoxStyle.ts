import type { Rectangle } from '../../foundation/types/geometry';

/** For an element that is positioned absolutely. */
export const toBoxStyle = ({ x, y, width, height }: Rectangle) => ({ left: x, top: y, width, height });
