import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import type { MessageId } from '../../../foundation/messages/lookup';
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

export interface TitleWish extends Pick<LayerLabel, 'isNameShort'> {
  text: string;
  marks: readonly string[];
  colour: string;
}

export interface SourcePicture {
  picture: Picture;
  part: Rectangle;
  /** Whether this is only a neutral hatch, because there is no picture. */
  isStandIn: boolean;
  /** Why there is no live picture. */
  obstacle?: MessageId;
  /** Whether the device does not hand the picture of its gallery over now. */
  isMissing?: boolean;
}

/**
 * The colours and pictures to paint with. A new one is made when theme, language, display, live streams or pictures
 * change.
 */
export interface Palette {
  colours: Readonly<Record<(typeof COLOUR_NAMES)[number], string>>;
  /** Finds the live picture of a source or its picture in the gallery, or else the stand-in. */
  findSourcePicture(sn: string, source: SourceReference): SourcePicture;
  getTextPicture(text: CanvasText, scale: number): { picture: Picture; size: Size };
  /** Gives the picture of one title of a multiviewer window, with its marks. Its size is in the pixels of the view. */
  getTitlePicture(title: TitleWish): { picture: Picture; size: Size };
  /** Gives the picture of a layer's label. Its size is in the pixels of the view. */
  getLabelPicture(label: LayerLabel): { picture: Picture; size: Size };
}
