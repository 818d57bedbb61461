import { ScreenGroupKind } from '../../foundation/enums/screen';
import { TestPatternSection } from '../testPattern/TestPatternSection';
import { ScreenBaseSection } from './ScreenBaseSection';
import { ScreenMembersSection } from './ScreenMembersSection';
import { ScreenNameSection } from './ScreenNameSection';
import type { ScreenAttrSection } from './screenAttrSection';

/** The tab "Basic". */
export const BASE_SECTIONS: readonly ScreenAttrSection[] = [
  { key: 'name', Content: ScreenNameSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'facts', Content: ScreenBaseSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'members', Content: ScreenMembersSection, canCrossScreen: [ScreenGroupKind.super] },
  { key: 'test-pattern', Content: TestPatternSection, canCrossScreen: [ScreenGroupKind.super] },
];
