import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { deviceManager } from '../../device/core/DeviceManager';
import { listPresent } from '../../device/screenRules/commonState';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { within } from '../../foundation/utils/within';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findHoldCulprit } from './switchObstacles';
import { findScreens } from './switchTargets';
import { describeWait, type SwitchingReport } from './tellOperator';

/**
 * Sends a switch of whole screens, such as freeze, and waits until the devices have it. It is not drawn ahead: the page
 * never shows a screen as frozen or black that is not. Devices that report nothing are read. True when all that are there
 * have the new state.
 */
export async function setOnScreens(
  guids: readonly string[],
  isSet: (share: DeviceScreenInfo) => boolean,
  request: Promise<ServiceReply>,
  report: SwitchingReport,
) {
  const listLagging = () => [
    ...new Set(
      findScreens(guids).flatMap((screen) =>
        listPresent(screen).flatMap((one) => (isSet(one.screenInfo) ? [] : one.sn)),
      ),
    ),
  ];
  // The reports are watched from the start, since the next press may have switched it back by the time of the reply.
  let look = () => {};
  const reported = new Promise<true>((resolve) => {
    look = () => void (listLagging().length === 0 && resolve(true));
  });
  const stopWatching = watchFields(useEditorStore, ['screenListModel'], look);
  const endWaiting = report.waitFor(() => describeWait(listLagging()));

  const reply = await request;
  endWaiting();
  look();
  if (!isSuccess(reply)) report.refuse(reply, findHoldCulprit(findScreens(guids)));
  // A request without an answer may have been carried out all the same.
  const isRefused = !isSuccess(reply) && reply.code !== ReplyCode.failure;
  const isReported = !isRefused && ((await within(REPORT_GRACE_MS, reported)) ?? false);
  stopWatching();
  if (isRefused) return false;

  const reads = isReported
    ? []
    : listLagging().map((sn) => deviceManager.reloadSections(sn, [DeviceStoreKey.screenList]));
  const wereRead = (await Promise.all(reads)).every(Boolean);
  const lagging = isReported ? [] : listLagging();
  if (lagging.length === 0) report.withdraw();
  else if (isSuccess(reply)) report.doubt(lagging, wereRead);
  return lagging.length === 0;
}
