import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import type { SourceReference } from '../../../foundation/types/layer';
import type { LayerLabel } from '../scene/canvasScene';
import type { CanvasText } from '../scene/toCanvasTexts';
import type { Picture } from './quads';

export const COLOUR_NAMES = [
  'preview',
  'programme',
  'selected',
  'attention',
  'accepted',
  'error',
  'line-strong',
] as const;

/** The colours and pictures to paint with. A new one is made when theme, language, display or live streams change. */
export interface Palette {
  colours: Readonly<Record<(typeof COLOUR_NAMES)[number], string>>;
  /** Live, or else the stand-in. */
  findSourcePicture(sn: string, source: SourceReference): { picture: Picture; part: Rectangle; isStandIn: boolean };
  getTextPicture(text: CanvasText, scale: number): { picture: Picture; size: Size };
  /** Its size is in the pixels of the view. */
  getLabelPicture(label: LayerLabel): { picture: Picture; size: Size };
}
