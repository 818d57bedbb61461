import type { Change, Setting } from '../../../kit/form/setting';
import { findDeviceObstacle, watchDevices } from '../../device/settings/deviceRules';
import { section } from '../../device/settings/section';
import { EdgeFusionMode } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenShare } from '../model/screenSetting';
import { findBlendingSwitchObstacle } from './blendingObstacles';
import { changeBlending } from './switchBlending';

type Blending = DeviceScreenInfo['edgeFusion'];

const change = async ([share]: readonly ScreenShare[], toNext: Change<ScreenShare, Blending>): Promise<boolean> =>
  share !== undefined && changeBlending(share.guid, (now) => toNext(now, share));

/**
 * The blending of a screen as a setting. A change is shown only once the devices have it, since they may refuse it for
 * the layout of the screen.
 */
const setting: Setting<ScreenShare, Blending> = {
  read: ({ edgeFusion }) => edgeFusion,
  nameOf: ({ sn, guid }) => `${sn} ${guid}`,
  findObstacle: ({ sn, guid }) => findDeviceObstacle('setting', sn) ?? findBlendingSwitchObstacle(guid),
  watch: watchDevices,
  set: change,
  begin(shares) {
    let answer = Promise.resolve(true);
    return {
      move(toNext) {
        answer = change(shares, toNext);
        return true;
      },
      end: () => answer,
      cancel() {},
    };
  },
};

/** Whether the devices blend the overlaps of a screen, and how. The mode can be chosen before that. */
export const blendingSwitchSection = section({
  titleId: 'screen-attribute-fusion-title',
  setting,
  fields: [
    { kind: 'switch', path: 'enable', labelId: 'screen-attribute-fusion-open-status' },
    {
      kind: 'buttons',
      path: 'mode',
      labelId: 'edge-blend-mode',
      options: () => [
        { value: EdgeFusionMode.basic, labelId: 'edge-blend-mode-basic' },
        { value: EdgeFusionMode.advanced, labelId: 'edge-blend-mode-advanced' },
      ],
    },
  ],
});
