import type { ComponentType } from 'react';
import { ScreenAttrTab, type ScreenGroupKind, type ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { ADVANCED_SECTIONS } from './advancedSections';
import { BASE_SECTIONS } from './baseSections';
import { COLOUR_SECTIONS } from './colourSections';
import { OUTPUT_SECTIONS } from './outputSections';

/** A section of a screen's attributes, with the screens that it is shown for. */
export interface ScreenAttrSection {
  /** A name that is unique among all sections. */
  key: string;
  Content: ComponentType<{ screen: ScreenRecord }>;
  /** The types of screens that have the section. Without it, all do. */
  screenTypes?: readonly ScreenType[];
  /** The kinds of groups of screens that show the section. Without it, none does. */
  canCrossScreen?: readonly ScreenGroupKind[];
  /**
   * Whether the devices of the screen have the section at all. It is asked again when one of them gets a description or
   * other interfaces.
   */
  isSupport?(screen: ScreenRecord): boolean;
}

export const SCREEN_ATTR_SECTIONS: Readonly<Record<ScreenAttrTab, readonly ScreenAttrSection[]>> = {
  [ScreenAttrTab.base]: BASE_SECTIONS,
  [ScreenAttrTab.color]: COLOUR_SECTIONS,
  [ScreenAttrTab.output]: OUTPUT_SECTIONS,
  [ScreenAttrTab.advanced]: ADVANCED_SECTIONS,
};
