import type { Rectangle } from '../../../common/geometry/shapes';
import type {
  FEATHER,
  NORMAL_SCREEN,
  SUPER_SCREEN,
  WHOLE_SCREEN_SHARE,
  WHOLE_SIZE,
} from '../../api/contract/records/screenShapes';
import type { Of } from '../../api/contract/records/shape';
import type { OnOff } from '../enums/screen';

export type Feather = Of<typeof FEATHER>;

/** A part of an output that is blended separately. It is measured from the corner of the output's visible part. */
export interface FusionArea extends Rectangle {
  index: number;
  enable: OnOff;
  feather: Feather[];
}

export type StoredArea = DeviceScreenInfo['mosaic']['outputs'][number]['area'][number];
export type MosaicOutput = DeviceScreenInfo['mosaic']['outputs'][number];
export type ScreenMosaic = DeviceScreenInfo['mosaic'];
export type ScreenAudio = DeviceScreenInfo['audio'];
export type SwitchedSize = Of<typeof WHOLE_SIZE>;
export type DeviceScreenInfo = Of<typeof WHOLE_SCREEN_SHARE>;
export type NormalScreenGroup = Of<typeof NORMAL_SCREEN>;
export type SuperScreenGroup = Of<typeof SUPER_SCREEN>;
