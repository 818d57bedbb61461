import { describeRefusal } from '../../api/changes/tellRefusal';
import { putScreenSelectedPreview } from '../../api/endpoints/screenCommands';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { screenMark } from '../../screens/model/chooseScreens';
import { findNext, noteHold } from './holdScreens';
import { findSwitchObstacle } from './switchObstacles';
import { takeAfter } from './switchScreens';
import { getSwitchTargets, guidsOf } from './switchTargets';
import { reportAction } from './tellOperator';

/** Switches the preview of screens on or off. No report tells of this setting, so the page keeps what it has sent. */
const changePreview = screenMark('preview', putScreenSelectedPreview);

export const pressPreview = () => setScreenPreview(findNext(getSwitchTargets(), 'preview'));

/**
 * Switches the preview of the screens that the press means. Switching it on also takes them, unless a device has refused.
 */
export async function setScreenPreview(enable: OnOff): Promise<boolean> {
  const screens = getSwitchTargets();
  const report = reportAction('preview', screens);
  if (report.isBarred(() => findSwitchObstacle('take', screens))) return false;
  const shares = screens.flatMap(({ deviceList }) =>
    deviceList.map(({ sn, screenInfo }) => ({ sn, id: screenInfo.screenId })),
  );
  async function change(): Promise<boolean> {
    const refusal = await changePreview(shares, () => enable);
    // Only now is a device that has refused shown as it is, and its release not taken for done.
    noteHold('preview', guidsOf(screens), enable);
    if (refusal) report.note('failed', { reason: describeRefusal(refusal) });
    // The operator may have chosen again meanwhile.
    const readPreview = ({ sn, id }: DeviceKey) =>
      readDeviceScreenList(sn).find(({ screenId }) => screenId === id)?.preview;
    return !refusal && shares.every((share) => readPreview(share) === enable);
  }
  return enable === OnOff.on ? takeAfter(change) : change();
}
