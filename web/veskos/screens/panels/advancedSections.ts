import { getScreenFeatureSupport } from '../../device/capabilities/screenFeatures';
import { describeScreen } from '../../device/settings/section';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { PhysicalSizeSection, ScreenThreeDSection } from './AdvancedSettings';
import { ScreenResourceSection } from './ScreenResourceSection';
import type { ScreenAttrSection } from './screenAttrSection';

/**
 * Whether a screen may have the setting at this path. Without a description nothing is known of the device. The section
 * is then there, and says so.
 */
function mayHave(path: string) {
  return (screen: ScreenRecord): boolean => describeScreen(screen, path)?.number('Support') !== 0;
}

/** The sections of the tab "Advanced". */
export const ADVANCED_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'physical-size', Content: PhysicalSizeSection, isSupport: mayHave('Features.PhysicalSize') },
  { key: 'three-d', Content: ScreenThreeDSection, isSupport: mayHave('Features.ThreeD') },
  {
    key: 'resources',
    Content: ScreenResourceSection,
    isSupport: ({ sn, type }) => getScreenFeatureSupport(sn, type).resourceDisplay,
  },
];
