import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { QuickTopologyType as Type } from '../../../foundation/enums/cabinets';

interface Winding {
  /** The axis along which the cable runs. At the end of a run it steps on along the other one. */
  along: keyof Point;
  fromRight: boolean;
  fromBottom: boolean;
}

const WINDINGS: Readonly<Record<Type, Winding>> = {
  [Type.topLeftByRows]: { along: 'x', fromRight: false, fromBottom: false },
  [Type.topRightByRows]: { along: 'x', fromRight: true, fromBottom: false },
  [Type.bottomLeftByRows]: { along: 'x', fromRight: false, fromBottom: true },
  [Type.bottomRightByRows]: { along: 'x', fromRight: true, fromBottom: true },
  [Type.topLeftByColumns]: { along: 'y', fromRight: false, fromBottom: false },
  [Type.topRightByColumns]: { along: 'y', fromRight: true, fromBottom: false },
  [Type.bottomLeftByColumns]: { along: 'y', fromRight: false, fromBottom: true },
  [Type.bottomRightByColumns]: { along: 'y', fromRight: true, fromBottom: true },
};

/**
 * Lists the places for cabinets of this size that a dragged rectangle covers, in the order in which the cable reaches
 * them.
 */
export function windRectangle(area: Rectangle, size: Size, type: Type): Point[] {
  const { along, fromRight, fromBottom } = WINDINGS[type];
  const columns = Math.max(1, Math.round(area.width / size.width));
  const rows = Math.max(1, Math.round(area.height / size.height));
  const [length, lines] = along === 'x' ? [columns, rows] : [rows, columns];
  return Array.from({ length: length * lines }, (_, at) => {
    const line = Math.floor(at / length);
    const step = line % 2 === 0 ? at % length : length - 1 - (at % length);
    const [column, row] = along === 'x' ? [step, line] : [line, step];
    return {
      x: area.x + (fromRight ? columns - 1 - column : column) * size.width,
      y: area.y + (fromBottom ? rows - 1 - row : row) * size.height,
    };
  });
}
