import type { ScreenAttrSection } from './screenAttrSection';

/** The tab "Advanced". */
export const ADVANCED_SECTIONS: readonly ScreenAttrSection[] = [];
