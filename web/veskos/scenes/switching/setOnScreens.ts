import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { ownedBy } from '../../api/stores/owners';
import { isForbidden } from '../../device/capabilities/obstacles';
import { readLagging } from '../../device/core/confirmOnDevices';
import { HOLDS, type Hold, listPresent } from '../../device/screenRules/commonState';
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findDeviceCulprit } from './switchObstacles';
import { devicesOf, findScreens } from './switchTargets';
import { describeWait, type SwitchingReport } from './tellOperator';

/** The last press for each screen. Freeze and black end each other, and programme edit stands by itself. */
const newestPresses = ownedBy('project', new Map<string, Promise<ServiceReply>>());

/**
 * Sends a switch of whole screens, such as freeze, and waits until the devices have it. It is not drawn ahead: the page
 * never shows a screen as frozen or black that is not. Devices that report nothing are read. True when all that are there
 * have the new state. A later press for the same screen may have switched it back, and then counts.
 */
export async function setOnScreens(
  guids: readonly string[],
  hold: Hold,
  state: OnOff,
  request: Promise<ServiceReply>,
  report: SwitchingReport,
) {
  const nameOf = (guid: string) => `${hold === 'pgmEdit' ? 'edit' : 'hold'} ${guid}`;
  for (const guid of guids) newestPresses.set(nameOf(guid), request);
  /** Whether the devices have taken the request, or may have without an answer. */
  let isTaken = false;
  const isSet = (share: DeviceScreenInfo) =>
    toOnOff(HOLDS[hold](share)) === state || (isTaken && newestPresses.get(nameOf(share.guid)) !== request);
  const snList = devicesOf(findScreens(guids));
  const hasSet = (sn: string) =>
    findScreens(guids).every((screen) => listPresent(screen).every((one) => one.sn !== sn || isSet(one.screenInfo)));
  // The reports are watched from the start, since others may have switched it back by the time of the reply.
  let wasSet = false;
  const look = () => {
    wasSet ||= snList.every(hasSet);
  };
  const stopWatching = watchFields(useEditorStore, ['screenListModel'], look);
  const isDone = (sn: string) => wasSet || hasSet(sn);
  const listLagging = () => snList.filter((sn) => !isDone(sn));
  const endWaiting = report.waitFor(() => describeWait(listLagging()));

  const reply = await request;
  isTaken = isSuccess(reply) || reply.code === ReplyCode.failure;
  endWaiting();
  look();
  const isAnswerMissed = !isSuccess(reply) && listLagging().length > 0;
  if (!isTaken || isAnswerMissed) report.refuse(reply, findDeviceCulprit(findScreens(guids)));
  const failure = isTaken ? await readLagging(snList, DeviceStoreKey.screenList, isDone) : reply;
  stopWatching();
  if (!isTaken) return false;

  const lagging = listLagging();
  if (lagging.length === 0) report.withdraw();
  else if (isSuccess(reply)) report.doubt(lagging, !failure, describeState(lagging));
  return lagging.length === 0;
}

/** Says what devices are at that have not followed, such as standby. Of a free one nobody knows why. */
const describeState = (snList: readonly string[]): string | undefined =>
  snList.every((sn) => isForbidden('upkeep', readDeviceBaseInfo(sn) ?? {}))
    ? snList.map((sn) => describeDeviceObstacle('upkeep', sn)).join(' ')
    : undefined;
