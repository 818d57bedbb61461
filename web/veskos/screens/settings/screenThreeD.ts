/*
 * Builds the settings section for stereo pictures on a screen. The paths of the switch and the
 * fields name members of the share's `threeD` object, and `send` puts that whole object into one
 * request, whichever member was changed.
 */
import { setScreenThreeD } from '../../api/endpoints/screenOutput';
import { describeScreen, section } from '../../device/settings/section';
import { EyePriority, ThreeDSourceFormat } from '../../foundation/enums/colour';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { findOutputsObstacle } from '../model/memberShares';
import { screenSetting } from '../model/screenSetting';
import { readScreen } from '../stores/screenStore';

/**
 * In microseconds, so the longest delay is just under 10 ms.
 */
const MOST_DELAY_US = 9999;

const THREE_D_OPTIONS = [
  { value: ThreeDSourceFormat.none, labelId: 'led-screen-attr-2d' },
  { value: ThreeDSourceFormat.sideBySide, labelId: 'led-screen-video-source-format-left-right' },
  { value: ThreeDSourceFormat.topBottom, labelId: 'led-screen-video-source-format-up-down' },
  { value: ThreeDSourceFormat.framePacking, labelId: 'led-screen-video-source-format-before-backend' },
] as const;

const EYES = [
  { value: EyePriority.left, labelId: 'led-screen-left-eyes' },
  { value: EyePriority.right, labelId: 'led-screen-right-eyes' },
] as const;

/** How a screen shows pictures that have one half for each eye. */
export const screenThreeDSection = section({
  titleId: 'led-screen-attr-3d',
  setting: screenSetting('threeD', {
    serves: 'screen',
    tag: DeviceReportTag.screenThreeDTag,
    pace: 'end',
    findObstacle: findOutputsObstacle,
    // Only the first entry is sent. `screenId` stands after the spread, so it wins over an id that
    // `threeD` might carry, while the guid travels beside the device's address and not in the
    // body.
    send: ([{ guid, screenId, threeD }], device) =>
      setScreenThreeD([{ ...threeD, screenId }], { ...device, screenGuid: guid }),
  }),
  feature: (share) => describeScreen(share, 'Features.ThreeD'),
  switchPath: 'threeDEnable',
  fields: [
    { kind: 'select', path: 'sourceFormat', labelId: 'led-screen-video-source-format', options: () => THREE_D_OPTIONS },
    { kind: 'buttons', path: 'eyePriority', labelId: 'led-screen-left-and-right-eyes-first', options: () => EYES },
    {
      kind: 'number',
      path: 'rightEyeOffset',
      labelId: 'led-screen-start-position-of-right-eye',
      isExact: true,
      // The store is read at each call, so the limit follows the present width of the whole
      // window, not of one output: two outputs of 1920 px side by side allow 0 to 3840. For a guid
      // that the store does not hold, only 0 is left.
      range: (_, { guid }) => {
        const screen = readScreen(guid);
        return { min: 0, max: screen?.mosaic.window.width ?? 0 };
      },
      unit: { suffix: 'px' },
    },
    {
      kind: 'number',
      path: 'emitterDelay',
      labelId: 'led-screen-launch-delay-adjustment',
      isExact: true,
      range: () => ({ min: 0, max: MOST_DELAY_US }),
      unit: { suffix: 'µs' },
    },
    { kind: 'switch', path: 'thirdEmitterEnable', labelId: 'led-screen-enable-third-party-transmitters' },
  ],
});
