import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { type FieldConfig, mergeXmlFieldsConfig } from '../model/fieldsConfig';
import type { ScreenShare } from '../model/screenSetting';

/** The step of the brightness, in per cent of the full one. Devices count these steps. */
export const BRIGHT_STEP = 25;
const MAX_SPEED = 10;

const POSITIONS = [
  { value: 1, label: 'device-testPattern-position-topLeft' },
  { value: 2, label: 'device-testPattern-position-topRight' },
  { value: 3, label: 'device-testPattern-position-center' },
  { value: 4, label: 'device-testPattern-position-bottomLeft' },
  { value: 5, label: 'device-testPattern-position-bottomRight' },
] as const;

/**
 * The fields of a test pattern, before the description of a device narrows them. A field that is not supported here is
 * one that only some devices or some types of patterns have.
 */
export const TEST_PATTERN_CONFIG = {
  type: { isSupport: true, xmlField: 'Type' },
  bright: { min: 25, max: 100, isSupport: true, xmlField: 'Bright' },
  grid: { min: 1, isSupport: true, xmlField: 'GridPixel' },
  gridLineWidth: { min: 1, isSupport: true, xmlField: 'GridLineWidth' },
  speed: { min: 0, max: MAX_SPEED, isSupport: true, xmlField: 'Speed' },
  gridGear: { xmlField: 'GridGear' },
  horizontalSpace: { min: 32, max: 100, isSupport: false },
  verticalSpace: { min: 32, max: 100, isSupport: false },
  position: { isSupport: false, xmlField: 'Position', options: POSITIONS },
  screenBorder: { isSupport: false },
  interfaceBorder: { isSupport: false },
} satisfies Readonly<Record<string, FieldConfig>>;

export type TestPatternConfig = { readonly [Field in keyof typeof TEST_PATTERN_CONFIG]: FieldConfig };

/** Gives the fields as the device of this share allows them. */
export const readTestPatternConfig = ({ sn, type }: Pick<ScreenShare, 'sn' | 'type'>): TestPatternConfig =>
  mergeXmlFieldsConfig(
    readDeviceXml(sn)?.screen(type)?.getData('Features.TestPattern'),
    TEST_PATTERN_CONFIG,
  ) as TestPatternConfig;
