import type { EditTargetKind } from '../enums/deviceData';
import type { LayerTemplateType } from '../enums/layer';
import type { LayerSourceType } from '../enums/source';

export interface GridCell {
  row: number;
  column: number;
  rowSpan: number;
  columnSpan: number;
}

export type FreeCell = Record<`${'x' | 'y' | 'width' | 'height'}Coefficient`, number>;

export type TemplateCell = (GridCell | FreeCell) & { sourceType?: LayerSourceType };

/** An arrangement of layers or multiviewer windows. It is identified by its id, type and module together. */
export interface LayerTemplate {
  templateId: number;
  templateIdObj: { type: LayerTemplateType; moduleType: EditTargetKind };
  /** The grids of the template. The entry of type `ALL` is the grid of the whole screen. */
  layout: { type: LayerTemplateType; row: number; column: number }[];
  /** The cells. A default template has none, because every place of the grid is a cell. */
  cells: TemplateCell[];
  /** The joined cells, which replace the plain cells that they cover. */
  combinationData: TemplateCell[];
  margin: Record<'left' | 'top' | 'right' | 'bottom', number>;
  cellGap: number;
  radius: number;
}
