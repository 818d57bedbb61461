import { ScreenType } from '../../foundation/enums/screen';
import { hasScreenColours } from '../colour/outputFunctions';
import { ScreenOutputParamSection } from './ScreenOutputParamSection';
import type { ScreenAttrSection } from './screenAttrSection';

const { normal, AUX, MVR } = ScreenType;

/** The tab "Output". */
export const OUTPUT_SECTIONS: readonly ScreenAttrSection[] = [
  {
    key: 'parameters',
    Content: ScreenOutputParamSection,
    screenTypes: [normal, AUX, MVR],
    isSupport: hasScreenColours,
  },
];
