import { ScreenGroupKind, ScreenType } from '../../foundation/enums/screen';
import { hasScreenColours } from '../colour/outputFunctions';
import { ScreenTimingSection } from '../timing/ScreenTimingSection';
import { LedSyncSection } from './LedSyncSection';
import { ConnectorColourSection, OutputHdcpSection, SdiColourSection } from './OutputColourSections';
import { OutputFactsSection } from './OutputFactsSection';
import { ScreenOutputParamSection } from './ScreenOutputParamSection';
import type { ScreenAttrSection } from './screenAttrSection';

/** The types of screens with outputs of their own. An LED screen has cabinets in their place. */
const WITH_OUTPUTS = [ScreenType.normal, ScreenType.AUX, ScreenType.MVR];

/** The sections of the tab "Output". */
export const OUTPUT_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'timing', Content: ScreenTimingSection, screenTypes: WITH_OUTPUTS, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'sdi-colour', Content: SdiColourSection, screenTypes: WITH_OUTPUTS },
  { key: 'parameters', Content: ScreenOutputParamSection, screenTypes: WITH_OUTPUTS, isSupport: hasScreenColours },
  {
    key: 'connector-colours',
    Content: ConnectorColourSection,
    screenTypes: WITH_OUTPUTS,
    isSupport: (screen) => !hasScreenColours(screen),
  },
  { key: 'hdcp', Content: OutputHdcpSection, screenTypes: WITH_OUTPUTS },
  { key: 'connector', Content: OutputFactsSection, screenTypes: WITH_OUTPUTS },
  { key: 'sync', Content: LedSyncSection, screenTypes: [ScreenType.LED] },
];
