import { ScreenGroupKind } from '../../foundation/enums/screen';
import { ImageQualitySection } from './ImageQualitySection';
import type { ScreenAttrSection } from './screenAttrSection';

/** The tab "Color". */
export const COLOUR_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'image-quality', Content: ImageQualitySection, canCrossScreen: [ScreenGroupKind.super] },
];
