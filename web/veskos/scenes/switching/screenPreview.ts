import { optimisticChange } from '../../api/changes/optimisticChange';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { toFailure } from '../../api/client/serviceReply';
import { putScreenSelectedPreview } from '../../api/endpoints/screenCommands';
import { readAgain } from '../../device/reports/readReport';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { findSwitchObstacle } from './switchObstacles';
import { takeAfter } from './switchScreens';
import { getSwitchTargets } from './switchTargets';
import { reportAction } from './tellOperator';

/** Switches the preview of screens on or off. No report tells of this setting, so the page keeps what it has sent. */
const changePreview = optimisticChange<OnOff>({
  read: ({ sn, id }) => readDeviceScreenList(sn).find(({ screenId }) => screenId === id)?.preview,
  draw(edits) {
    for (const { sn, id, value: preview } of edits) {
      changeScreenShares(sn, (share) => (share.screenId === id ? { ...share, preview } : share));
    }
  },
  send: (sn, edits) =>
    putScreenSelectedPreview(
      edits.map(({ id, value }) => ({ screenId: id, select: value })),
      undefined,
      { sn },
    ),
  readBack(edits) {
    for (const { sn } of edits) readAgain(sn, DeviceStoreKey.screenList);
  },
});

/**
 * Switches the preview of the selected screens. Switching it on also takes the screens, unless a device has refused.
 */
export async function setScreenPreview(enable: OnOff): Promise<boolean> {
  const screens = getSwitchTargets();
  const report = reportAction('preview', screens);
  if (report.isStopped(findSwitchObstacle(ScreenLoadingType.take))) return false;
  const shares = screens.flatMap(({ deviceList }) => deviceList);
  async function change(): Promise<boolean> {
    const { isAccepted, replies } = await changePreview(
      shares.map(({ sn, screenInfo }) => ({ sn, id: screenInfo.screenId, value: enable })),
    );
    // Where the operator has chosen again before this was sent, nothing has failed.
    const refusal = [...replies.values()]
      .flatMap((reply) => toFailure(reply) ?? [])
      .find(({ code }) => code !== ReplyCode.cancelled);
    if (refusal) report.note('failed', { reason: describeRefusal(refusal) });
    return isAccepted;
  }
  return enable === OnOff.on ? takeAfter(change) : change();
}
