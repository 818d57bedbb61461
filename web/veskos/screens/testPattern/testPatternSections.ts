import type { Field } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { section, whenDescribed } from '../../device/settings/section';
import { TestPatternType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import { ScreenBaseAttrKey } from '../../sync/binding/attributeKeys';
import type { ScreenShare } from '../model/screenSetting';
import { readScreen } from '../stores/screenStore';
import { BRIGHT_STEP, readTestPatternConfig, TEST_PATTERN_CONFIG, type TestPatternConfig } from './testPatternConfig';
import { getTestPatternParams, type TestPatternParam } from './testPatternParams';
import { TEST_PATTERN_PICTURES } from './testPatternPictures';
import { getLineRoom, MAX_GRID_LEVEL, toGridLevel } from './testPatternRules';
import { WHOLE_SCREEN_TYPES } from './testPatternTypes';

type PatternField = Field<ScreenShare, ScreenTestPattern, MessageId>;

const TEST_PATTERN_MAX_EDGE = 16384;
const TEST_PATTERN_MAX_OUTPUT_PIXELS = 35_389_440;
const DEFAULT_SPACE_MAX = 1024;

const TYPE_NAMES: Readonly<Record<Exclude<TestPatternType, TestPatternType.none>, MessageId>> = {
  [TestPatternType.white]: 'test-pattern-white',
  [TestPatternType.red]: 'test-pattern-red',
  [TestPatternType.green]: 'test-pattern-green',
  [TestPatternType.blue]: 'test-pattern-blue',
  [TestPatternType.black]: 'test-pattern-black',
  [TestPatternType.horizontalGradient]: 'test-pattern-horizontal-gradient',
  [TestPatternType.verticalGradient]: 'test-pattern-vertical-gradient',
  [TestPatternType.grid]: 'test-pattern-grid',
  [TestPatternType.movingVerticalLine]: 'test-pattern-moving-vertical-line',
  [TestPatternType.movingHorizontalLine]: 'test-pattern-moving-horizontal-line',
  [TestPatternType.colorBars]: 'test-pattern-color-bars',
  [TestPatternType.greySteps]: 'test-pattern-grey-steps',
  [TestPatternType.gridWithName]: 'test-pattern-screen-grid',
  [TestPatternType.circles]: 'test-pattern-screen-circles',
};

const TYPES = Object.entries(TYPE_NAMES).map(([type, labelId]) => ({
  value: Number(type),
  labelId,
  picture: TEST_PATTERN_PICTURES[Number(type) as keyof typeof TYPE_NAMES],
}));

/** The types that need no picture over the whole screen. */
export const CLASSIC_TYPES = TYPES.filter(({ value }) => !WHOLE_SCREEN_TYPES.includes(value));

const findMosaic = ({ guid }: ScreenShare) => readScreen(guid)?.mosaic;

/** Whether the devices could not draw one picture over this screen. */
export function isResolutionExceeded(share: ScreenShare): boolean {
  const mosaic = findMosaic(share);
  if (!mosaic) return false;
  const { window, outputs } = mosaic;
  return (
    Math.max(window.width, window.height) > TEST_PATTERN_MAX_EDGE ||
    outputs.some(({ pos }) => pos.width * pos.height > TEST_PATTERN_MAX_OUTPUT_PIXELS)
  );
}

const isOffered =
  (field: TestPatternParam) =>
  ({ type }: ScreenTestPattern, share: ScreenShare): boolean => {
    const flag = getTestPatternParams(type)[field]?.isSupport;
    // The rules of the pattern come first: a device may have a field for other patterns, which says nothing about this
    // one.
    return flag ?? (TEST_PATTERN_CONFIG[field].isSupport && readTestPatternConfig(share)[field].isSupport) ?? false;
  };

const findDisabled =
  (field: TestPatternParam) =>
  ({ type }: ScreenTestPattern): MessageId | undefined =>
    getTestPatternParams(type)[field]?.isDisabled ? 'test-pattern-not-changeable' : undefined;

/** A field that only some types of patterns have. */
const ofType = (field: TestPatternParam) => ({ isOffered: isOffered(field), findObstacle: findDisabled(field) });

const rangeOf = (field: keyof TestPatternConfig) => (_: ScreenTestPattern, share: ScreenShare) => {
  const { min, max } = readTestPatternConfig(share)[field];
  return { min, max };
};

/** Makes the switch. While any screen shows a pattern, it takes that off, whatever the others are set to. */
const enableField = (isShown: boolean): PatternField => ({
  kind: 'switch',
  path: 'enable',
  labelId: 'test-pattern-show',
  findObstacle({ type }, share) {
    if (isShown) return undefined;
    if (type === TestPatternType.none) return 'test-pattern-choose';
    return WHOLE_SCREEN_TYPES.includes(type) && isResolutionExceeded(share)
      ? 'device-testPattern-screen-tips'
      : undefined;
  },
});

const typeField = (types: typeof TYPES): PatternField => ({
  kind: 'buttons',
  path: 'type',
  labelId: 'device-attribute-type',
  options(share) {
    const allowed = readTestPatternConfig(share).type.options;
    return types.filter(({ value }) => allowed?.some((option) => option.value === value) ?? true);
  },
});

/** How brightness is shown. Devices count in steps, and operators in per cent. */
export const BRIGHT_UNIT = {
  toShown: (steps: number) => steps * BRIGHT_STEP,
  toStored: (percent: number) => Math.round(percent / BRIGHT_STEP),
  suffix: '%',
  step: BRIGHT_STEP,
};

const BRIGHT: PatternField = {
  kind: 'slider',
  path: 'bright',
  labelId: 'device-attribute-brightness',
  ...ofType('bright'),
  // The description gives the range in per cent, and the field counts in steps.
  range(_, share) {
    const { min = BRIGHT_STEP, max = 100 } = readTestPatternConfig(share).bright;
    return { min: Math.ceil(min / BRIGHT_STEP), max: Math.floor(max / BRIGHT_STEP) };
  },
  unit: BRIGHT_UNIT,
  knob: { unique: ScreenBaseAttrKey.bright },
};

/** The spacing of a grid in levels, as the newer devices count it. */
const GRID_LEVEL: PatternField = {
  kind: 'slider',
  path: 'grid',
  labelId: 'device-attribute-gridLevel',
  ...ofType('grid'),
  standIn: ({ grid }) => toGridLevel(grid),
  range(_, share) {
    const { min = 1, max = MAX_GRID_LEVEL } = readTestPatternConfig(share).gridGear;
    return { min: Math.max(min, 1), max: Math.min(max, MAX_GRID_LEVEL) };
  },
};

const GRID_PIXELS: PatternField = {
  kind: 'slider',
  path: 'grid',
  labelId: 'device-attribute-gridPx',
  ...ofType('grid'),
  range(_, share) {
    const { min, max } = readTestPatternConfig(share).grid;
    // Without a limit in the description, the slider would reach to the largest number of all.
    return { min, max: max === Number.MAX_SAFE_INTEGER ? DEFAULT_SPACE_MAX : max };
  },
  knob: { unique: ScreenBaseAttrKey.grid },
};

/** Makes the field for the spacing in one direction. At least four cells have to fit onto the screen. */
const space = (
  field: 'horizontalSpace' | 'verticalSpace',
  path: 'grid' | 'verticalGrid',
  labelId: MessageId,
  side: 'width' | 'height',
): PatternField => ({
  kind: 'slider',
  path,
  labelId,
  ...ofType(field),
  range({ type }, share) {
    const { min = 32, step = 1 } = getTestPatternParams(type)[field] ?? {};
    const length = findMosaic(share)?.window[side] ?? 0;
    return { min, step, max: Math.floor(length / 4) || DEFAULT_SPACE_MAX };
  },
  knob: { unique: field },
});

const lineWidth = (countsLevels: boolean): PatternField => ({
  kind: 'slider',
  path: 'gridLineWidth',
  labelId: 'device-attribute-gridWidth',
  ...ofType('gridLineWidth'),
  range: (pattern) => ({ min: 1, max: getLineRoom(pattern, countsLevels) }),
  knob: { unique: ScreenBaseAttrKey.gridLineWidth },
});

const SPEED: PatternField = {
  kind: 'slider',
  path: 'speed',
  labelId: 'device-attribute-speed',
  ...ofType('speed'),
  range: rangeOf('speed'),
  knob: { unique: ScreenBaseAttrKey.speed },
};

const POSITION: PatternField = {
  kind: 'select',
  path: 'position',
  labelId: 'device-testPattern-position',
  ...ofType('position'),
  options: (share) =>
    (readTestPatternConfig(share).position.options ?? []).map(({ value, label }) => ({
      value: Number(value),
      labelId: label as MessageId,
    })),
};

const border = (field: 'screenBorder' | 'interfaceBorder', labelId: MessageId): PatternField => ({
  kind: 'switch',
  path: field,
  labelId,
  ...ofType(field),
});

const toSection = (setting: Setting<ScreenShare, ScreenTestPattern>, fields: readonly PatternField[]) =>
  section({ titleId: 'device-attribute-testPattern', setting, feature: whenDescribed, fields });

export const toNewTestPatternSection = (setting: Setting<ScreenShare, ScreenTestPattern>, isShown: boolean) =>
  toSection(setting, [
    enableField(isShown),
    typeField(TYPES),
    BRIGHT,
    GRID_LEVEL,
    space('horizontalSpace', 'grid', 'device-testPattern-horizontalSpace', 'width'),
    space('verticalSpace', 'verticalGrid', 'device-testPattern-verticalSpace', 'height'),
    lineWidth(true),
    SPEED,
    POSITION,
    border('screenBorder', 'device-testPattern-screenBorder'),
    border('interfaceBorder', 'device-testPattern-interfaceBorder'),
  ]);

/** Makes the section for the older devices, which have no patterns for the whole screen. */
export const toClassicTestPatternSection = (setting: Setting<ScreenShare, ScreenTestPattern>, isShown: boolean) =>
  toSection(setting, [enableField(isShown), typeField(CLASSIC_TYPES), BRIGHT, GRID_PIXELS, lineWidth(false), SPEED]);
