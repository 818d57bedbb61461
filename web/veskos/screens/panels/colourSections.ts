import { ScreenGroupKind, ScreenType } from '../../foundation/enums/screen';
import { ImageQualitySection } from './ImageQualitySection';
import { ScreenBrightnessSection } from './ScreenBrightnessSection';
import type { ScreenAttrSection } from './screenAttrSection';

/** The sections of the tab "Color". */
export const COLOUR_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'brightness', Content: ScreenBrightnessSection, screenTypes: [ScreenType.LED] },
  { key: 'image-quality', Content: ImageQualitySection, canCrossScreen: [ScreenGroupKind.super] },
];
