import type { Field } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { putInterfaceTestPattern } from '../../api/endpoints/interfaceTiming';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { OnOff, ScreenType, TestPatternType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceTestPattern } from '../../foundation/types/interface';
import {
  BRIGHT_STEP,
  readTestPatternConfig,
  type TestPatternConfig,
} from '../../screens/testPattern/testPatternConfig';
import {
  DEFAULT_TEST_PATTERN_SPACING,
  keepsGrid,
  MAX_GRID_LINE_WIDTH,
} from '../../screens/testPattern/testPatternRules';
import { BRIGHT_UNIT, CLASSIC_TYPES } from '../../screens/testPattern/testPatternSections';

type PatternField = Field<DeviceInterface, InterfaceTestPattern, MessageId>;

const { grid, movingVerticalLine, movingHorizontalLine, none, colorBars } = TestPatternType;

/** Gives a pattern as it is after another type was picked, with room for the lines of its grid. */
export function pickPattern(old: InterfaceTestPattern, type: TestPatternType): InterfaceTestPattern {
  return {
    ...old,
    type,
    grid: type === old.type || keepsGrid(old, type) ? old.grid : DEFAULT_TEST_PATTERN_SPACING,
    gridLineWidth: Math.min(old.gridLineWidth, DEFAULT_TEST_PATTERN_SPACING, MAX_GRID_LINE_WIDTH),
  };
}

/** Makes a slider that only some types of patterns have. It can be used while the pattern is shown. */
const slider = (
  path: 'grid' | 'gridLineWidth' | 'speed',
  labelId: MessageId,
  types: readonly TestPatternType[],
): PatternField => ({
  kind: 'slider',
  path,
  labelId,
  isOffered: ({ enable, type }) => Boolean(enable) && types.includes(type),
  range: (_, record) => rangeOf(record, path),
});

/** An output has the limits of the screens that it is made for. */
function rangeOf({ sn }: DeviceInterface, field: keyof TestPatternConfig) {
  const { min, max } = readTestPatternConfig({ sn, type: ScreenType.normal })[field];
  return { min, max };
}

/** The section for the picture that one output sends for a test, in place of its part of the screen. */
export const outputTestPatternSection = section<DeviceInterface, InterfaceTestPattern>({
  titleId: 'device-attribute-testPattern',
  setting: interfaceSetting('testPattern', {
    takesOff: (pattern) => !pattern?.enable,
    send: (entries, device) =>
      putInterfaceTestPattern(
        entries.flatMap(({ interfaceId, testPattern }) => (testPattern ? { interfaceId, testPattern } : [])),
        device,
      ),
  }) as Setting<DeviceInterface, InterfaceTestPattern>,
  feature: whenDescribed,
  switchPath: 'enable',
  completeSwitch: (pattern) => (pattern.enable && pattern.type === none ? pickPattern(pattern, colorBars) : pattern),
  fields: [
    {
      kind: 'buttons',
      path: 'type',
      labelId: 'device-attribute-type',
      options: () => CLASSIC_TYPES,
      // The pattern is read again, since everything but the old type may have changed since the record was read.
      complete: (next, { testPattern: old }) => pickPattern({ ...next, type: old?.type ?? none }, next.type),
      findObstacle: ({ enable }) => (enable === OnOff.on ? undefined : 'test-pattern-is-off'),
    },
    {
      kind: 'slider',
      path: 'bright',
      labelId: 'device-attribute-brightness',
      isOffered: ({ enable }) => Boolean(enable),
      range: () => ({ min: 1, max: 100 / BRIGHT_STEP }),
      unit: BRIGHT_UNIT,
    },
    slider('grid', 'device-attribute-gridPx', [grid]),
    slider('gridLineWidth', 'device-attribute-gridWidth', [grid]),
    slider('speed', 'device-attribute-speed', [movingVerticalLine, movingHorizontalLine]),
  ],
});
