import type { Size } from '../../../common/geometry/shapes';
import { computeTemplateCellLayout, toMvrTemplate } from '../../device/geometry/mvrTemplateLayout';
import { listTemplateCells } from '../../device/placement/templateCells';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';

const THUMBNAIL_SIZE: Size = { width: 62, height: 38 };

interface MvrTemplateThumbnailProps {
  template: LayerTemplate;
  /** The size of the multiviewer, in whose pixels the template counts. */
  base: Size;
  size?: Size;
}

/** The cells of a template, each in the colour of the sources that it is for. */
export function MvrTemplateThumbnail({ template, base, size = THUMBNAIL_SIZE }: MvrTemplateThumbnailProps) {
  const { joined, plain } = listTemplateCells(template);
  const cells = computeTemplateCellLayout(toMvrTemplate(template, [...joined, ...plain]), size, base);
  return (
    <span className="mvr-template-thumbnail" style={size} aria-hidden="true">
      {cells.map(({ id, x, y, width, height, borderColor }) => (
        <span key={id} style={{ left: x, top: y, width, height, borderColor: `var(--${borderColor})` }} />
      ))}
    </span>
  );
}
