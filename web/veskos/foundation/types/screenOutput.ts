/*
 * Names sections of a device's screen record by indexed access, so these types follow its shape.
 * The colour alone comes from the input picture.
 */
import type { KeyColour } from './inputPicture';
import type { DeviceScreenInfo } from './screen';

export type ScreenColor = KeyColour;
export type ScreenTestPattern = DeviceScreenInfo['testPattern'];
export type ScreenImageQuality = DeviceScreenInfo['imageQuality'];
export type ScreenThreeD = DeviceScreenInfo['threeD'];
/**
 * Just the brightness inside `adjustment`, not the whole section.
 */
export type ScreenBrightness = DeviceScreenInfo['adjustment']['brightness'];

/** The settings that all outputs of a screen share. */
export type ScreenOutputSettings = Pick<
  DeviceScreenInfo,
  | 'thumbTiming'
  | 'timing'
  | 'timingSelect'
  | 'testPattern'
  | 'imageQuality'
  | 'colorSpace'
  | 'colorDepth'
  | 'colorGamut'
  | 'dynamicRange'
  | 'hdr'
  | 'hdcp'
  | 'threeD'
  | 'backgroundColor'
  | 'interfaceLocation'
>;
