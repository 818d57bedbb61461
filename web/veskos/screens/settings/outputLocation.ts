import { putScreenInterfaceLocation } from '../../api/endpoints/screenOutput';
import { section, whenDescribed } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { findOutputsObstacle } from '../model/memberShares';
import { screenSetting } from '../model/screenSetting';

/** Shows the name of each output on the wall, on all devices of the screen. */
export const outputLocationSection = section({
  titleId: 'output-location',
  setting: screenSetting('interfaceLocation', {
    serves: 'screen',
    // The device answers with a report of its whole list of screens.
    tag: DeviceReportTag.screenListTag,
    findObstacle: findOutputsObstacle,
    takesOff: ({ interfaceLocation }) => !interfaceLocation.enable,
    send([{ guid, screenId, interfaceLocation }], device, isAlone) {
      const body = [{ screenId, enable: interfaceLocation.enable }];
      return putScreenInterfaceLocation(body, { ...device, screenGuid: isAlone ? undefined : guid });
    },
  }),
  feature: whenDescribed,
  fields: [{ kind: 'switch', path: 'enable', labelId: 'output-location' }],
});
