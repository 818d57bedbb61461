import type { ComponentType } from 'react';
import { ScreenAttrTab, type ScreenGroupKind, type ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { ADVANCED_SECTIONS } from './advancedSections';
import { BASE_SECTIONS } from './baseSections';
import { COLOUR_SECTIONS } from './colourSections';
import { OUTPUT_SECTIONS } from './outputSections';

/** A section of a screen's attributes, with the screens that it is shown for. */
export interface ScreenAttrSection {
  /** Unique among all sections. */
  key: string;
  Content: ComponentType<{ screen: ScreenRecord }>;
  /** All types have it when this is missing. */
  screenTypes?: readonly ScreenType[];
  /** A group of screens shows only the sections that say so. */
  canCrossScreen?: readonly ScreenGroupKind[];
  /** Says whether the devices of the screen have it at all. It is asked again when one of them gets a description or other interfaces. */
  isSupport?(screen: ScreenRecord): boolean;
}

export const SCREEN_ATTR_SECTIONS: Readonly<Record<ScreenAttrTab, readonly ScreenAttrSection[]>> = {
  [ScreenAttrTab.base]: BASE_SECTIONS,
  [ScreenAttrTab.color]: COLOUR_SECTIONS,
  [ScreenAttrTab.output]: OUTPUT_SECTIONS,
  [ScreenAttrTab.advanced]: ADVANCED_SECTIONS,
};
