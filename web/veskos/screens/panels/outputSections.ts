import type { ScreenAttrSection } from './screenAttrSection';

/** The tab "Output". */
export const OUTPUT_SECTIONS: readonly ScreenAttrSection[] = [];
