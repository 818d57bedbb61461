import { ScreenGroupKind, ScreenType } from '../../foundation/enums/screen';
import { TestPatternSection } from '../testPattern/TestPatternSection';
import { LedScreenSection } from './LedScreenSection';
import { LedWallSections } from './LedWallSections';
import { OutputLocationSection } from './OutputLocationSection';
import { OutputRotationSection } from './OutputRotationSection';
import { ScreenBaseSection } from './ScreenBaseSection';
import { ScreenMembersSection } from './ScreenMembersSection';
import { ScreenNameSection } from './ScreenNameSection';
import { SelectedOutputSection } from './SelectedOutputSection';
import type { ScreenAttrSection } from './screenAttrSection';

/** The types of screens whose pictures leave by video connectors. */
const LCD_TYPES = [ScreenType.normal, ScreenType.AUX, ScreenType.MVR];

/** The types of screens whose outputs the operator places. */
const LAID_OUT_TYPES = [ScreenType.normal, ScreenType.AUX];

/** The sections of the tab "Basic". */
export const BASE_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'name', Content: ScreenNameSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'facts', Content: ScreenBaseSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'members', Content: ScreenMembersSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'led', Content: LedScreenSection, screenTypes: [ScreenType.LED], canCrossScreen: [ScreenGroupKind.super] },
  {
    key: 'led-walls',
    Content: LedWallSections,
    screenTypes: [ScreenType.LED],
    canCrossScreen: [ScreenGroupKind.super],
  },
  { key: 'location', Content: OutputLocationSection, screenTypes: LCD_TYPES },
  { key: 'output', Content: SelectedOutputSection, screenTypes: LAID_OUT_TYPES },
  { key: 'rotation', Content: OutputRotationSection, screenTypes: LAID_OUT_TYPES },
  { key: 'test-pattern', Content: TestPatternSection, canCrossScreen: [ScreenGroupKind.super] },
];
