import type { Rectangle } from '../../../../common/geometry/shapes';
import { getTemplateCells, type TemplateShape } from '../../../device/placement/templateCells';

/** The cells of a layout, in the proportions of the screen. */
export function LayoutThumbnail({ template, screen }: { template: TemplateShape; screen: Rectangle }) {
  const { joined, plain } = getTemplateCells(template, screen);
  return (
    <svg
      className="layout-thumbnail"
      viewBox={`${screen.x} ${screen.y} ${screen.width} ${screen.height}`}
      aria-hidden="true"
    >
      {[...joined, ...plain].map(({ x, y, width, height }) => (
        <rect key={`${x} ${y} ${width} ${height}`} x={x} y={y} width={width} height={height} />
      ))}
    </svg>
  );
}
