import { sendOnce } from '../../../api/changes/confirmChange';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import type { ListedDevice } from '../../../api/client/send';
import {
  type ChangeReply,
  type Failure,
  failedReply,
  isSuccess,
  type ServiceReply,
  unansweredReply,
} from '../../../api/client/serviceReply';
import {
  postDeviceUpgrade,
  postDeviceUpgradeSubcardStream,
  postNodeFactoryReset,
} from '../../../api/endpoints/maintenance';
import { getNodeSelfcheck, postNodeSelfcheck, putNodePower } from '../../../api/endpoints/nodeSettings';
import {
  changeProgress,
  type Inspection,
  type MaintainDeviceRow,
  setProgress,
  useDeviceMaintainStore,
} from '../../../api/stores/deviceMaintain';
import { DeviceInspection, RestoreFactoryProgress } from '../../../api/stores/taskProgress';
import { lastingDevice, lastingOn } from '../../../api/stores/terms';
import { getDeviceToken } from '../../../device/core/accessToken';
import { deviceManager, givesData } from '../../../device/core/DeviceManager';
import { Slots } from '../../../device/core/loadSlots';
import { showRestart } from '../../../device/reports/followRestarts';
import { DeviceOnlineState, PowerMode } from '../../../foundation/enums/device';
import { SelfCheckType } from '../../../foundation/enums/diagnostics';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import {
  DeviceOperateResult,
  DeviceOperateType,
  FactoryResetStatus,
  type RestoreRetainMode,
} from '../../../foundation/enums/tasks';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { SelfCheckInfo, UpgradeTarget } from '../../../foundation/types/deviceMaintenance';
import { getDeviceNodeId } from '../firmware/maintainVersion';

type Rows = readonly MaintainDeviceRow[];

/** A firmware package, as its own description has it. */
export interface FirmwarePackage {
  path: string;
  version: string;
  modelId: number;
  /** The file itself. It is needed for cards alone, whose package the service takes as an upload. */
  file?: Blob;
}

/** The number of commands that leave at once. The other connections of the browser stay free for the show. */
const commandSlots = new Slots(2);

/** The longest that a device may take to check itself. */
const LONGEST_CHECK_MS = 120_000;

/** Names a device by its present address. It may have got another one since its row was ticked. */
function toTarget(sn: string): UpgradeTarget {
  const { ip, port } = readDeviceBaseInfo(sn) ?? {};
  return { sn, ip, port };
}

/** Upgrades devices by one request. One that is busy or of another model keeps the others from starting too. */
export async function upgradeDevices(rows: Rows, { path }: FirmwarePackage): Promise<Failure | undefined> {
  const { isStillMeant } = await logInToAll(rows);
  const deviceConfigList = rows.map(({ sn }) => toTarget(sn));
  return sendOnce(postDeviceUpgrade({ deviceConfigList, packPath: path }, { isStillMeant }));
}

export async function upgradeCards(rows: Rows, { file }: FirmwarePackage): Promise<Failure | undefined> {
  if (!file) return failedReply('no package');
  const { isStillMeant } = await logInToAll(rows);
  const targets = [...new Set(rows.map(({ sn }) => sn))].map((sn): UpgradeTarget => {
    const cards = rows.filter((row) => row.sn === sn);
    return { ...toTarget(sn), slotIds: cards.flatMap(({ slotId }) => slotId ?? []) };
  });
  return sendOnce(
    postDeviceUpgradeSubcardStream(
      { deviceConfigList: targets, file },
      { isStillMeant, headers: { protocol: rows[0]?.protocol ?? 'http' } },
    ),
  );
}

export const restartDevices = (rows: Rows) =>
  commandEach(
    rows,
    DeviceOperateType.RESET,
    (row, device) => putNodePower({ nodeId: getDeviceNodeId(row), command: PowerMode.restart }, device),
    ({ sn }) => showRestart(sn),
  );

export const resetDevices = (rows: Rows, mode: RestoreRetainMode) =>
  commandEach(
    rows,
    DeviceOperateType.RESTORE,
    (row, device) => postNodeFactoryReset({ nodeId: getDeviceNodeId(row), mode }, device),
    ({ sn }) => {
      const status = FactoryResetStatus.running;
      RestoreFactoryProgress.getInstance().applyRestoreFactoryProgressFromProtocol({ sn }, { status });
    },
  );

/** Sends a command to each device. One that refuses shows that in its row, and the others go on. */
async function commandEach(
  rows: Rows,
  operateType: DeviceOperateType,
  send: (row: MaintainDeviceRow, device: ListedDevice) => Promise<ChangeReply>,
  onAccepted: (row: MaintainDeviceRow) => void,
): Promise<void> {
  await Promise.all(
    rows.map((row) =>
      inSlot(row, async (device) => {
        forgetInspection(row.sn);
        const readProgress = () => useDeviceMaintainStore.getState().upgradeProgress[row.sn];
        const before = readProgress();
        const failure = await sendOnce(send(row, device));
        if (failure?.code === ReplyCode.cancelled) return undefined;
        const now = readProgress();
        // A device may report how it gets on, or even its end, before its answer is here. The report then counts.
        const hasReported = now !== before && now?.operateType === operateType;
        // One that goes down at once may leave without an answer.
        const isGone = readDeviceBaseInfo(row.sn)?.online === DeviceOnlineState.offline;
        if (!failure || (failure.isInDoubt && (hasReported || isGone))) {
          return hasReported ? undefined : onAccepted(row);
        }
        const result = DeviceOperateResult.ERROR;
        if (!hasReported && !failure.isInDoubt) {
          changeProgress((draft) => setProgress(draft, row.sn, { operateType, result, rate: 0 }));
        }
        return tellRefusal(row.sn, failure);
      }),
    ),
  );
}

/** Lets the devices check themselves, and keeps what they have found. */
export async function inspectDevices(rows: Rows): Promise<void> {
  await Promise.all(
    rows.map(async (row) => {
      const { sn } = row;
      const running: Inspection = { isRunning: true };
      changeProgress((draft) => void delete draft[sn]);
      setInspection(sn, running);
      const reply = await checkDevice(row);
      if (!isSuccess(reply)) tellRefusal(sn, reply);
      const result = isSuccess(reply) ? reply.data : undefined;
      // Whether this check is still the newest task of the device. If not, its result is out of date.
      const isCurrent = useDeviceMaintainStore.getState().inspections[sn] === running;
      if (isCurrent) setInspection(sn, { isRunning: false, result });
    }),
  );
}

/** Lets a device check itself, and gives what it has found. */
export async function checkDevice(row: Pick<MaintainDeviceRow, 'sn' | 'nodeId'>): Promise<ServiceReply<SelfCheckInfo>> {
  const { sn } = row;
  const nodeId = getDeviceNodeId(row);
  const check = followCheck(sn);
  try {
    const failure = await inSlot(row, (device) => sendOnce(postNodeSelfcheck({ nodeId }, device)));
    // Without an answer, only a device that has been busy since has begun.
    if (failure && !(failure.isInDoubt && check.hasBegun())) return failure;
    await check.untilEnd();
  } finally {
    check.stop();
  }
  // A device that still checks itself gives out the results of the time before.
  if (!givesData(readDeviceBaseInfo(sn))) return unansweredReply();
  return commandSlots.use(() => getNodeSelfcheck({ nodeId, checkType: SelfCheckType.selfCheck }, { sn }));
}

/** Follows a device from before it is told to check itself, because a short check may end before the answer is here. */
function followCheck(sn: string) {
  const isFree = () => givesData(readDeviceBaseInfo(sn));
  let wasBusy = false;
  let end = () => {};
  let limit: ReturnType<typeof setTimeout> | undefined;
  const stopWatching = deviceManager.watchSection(DeviceStoreKey.baseInfo, (changed) => {
    if (changed !== sn) return;
    if (!isFree()) wasBusy = true;
    else if (wasBusy) end();
  });
  return {
    hasBegun: () => wasBusy || !isFree(),
    /** Waits until the device has been busy and is free again. It may report that it is busy only after its answer. */
    untilEnd: () =>
      new Promise<void>((resolve) => {
        if (wasBusy && isFree()) return resolve();
        wasBusy ||= !isFree();
        end = resolve;
        limit = setTimeout(resolve, LONGEST_CHECK_MS);
      }),
    stop() {
      clearTimeout(limit);
      stopWatching();
    },
  };
}

function setInspection(sn: string, inspection: Inspection): void {
  useDeviceMaintainStore.setState(({ inspections }) => ({ inspections: { ...inspections, [sn]: inspection } }));
}

const forgetInspection = (sn: string) => DeviceInspection.getInstance().removeInspection([sn]);

/** Logs in to devices. Gives what says whether a request for all of them may still leave afterwards. */
async function logInToAll(rows: Rows) {
  const isStillMeant = lastingOn(rows.map(({ sn }) => sn));
  await Promise.all(
    rows.map((row) => {
      forgetInspection(row.sn);
      return commandSlots.use(() => logInTo(row));
    }),
  );
  return { isStillMeant };
}

/** Does something with a device when its turn has come. What that sends to it leaves only if it has not ended by then. */
function inSlot<Result>(row: Pick<MaintainDeviceRow, 'sn'>, act: (device: ListedDevice) => Promise<Result>) {
  const device = lastingDevice(row.sn);
  return commandSlots.use(async () => {
    await logInTo(row);
    return act(device);
  });
}

/** Logs in to a device. The console is logged in to the devices of its project only. */
async function logInTo({ sn }: Pick<MaintainDeviceRow, 'sn'>): Promise<void> {
  const device = readDeviceBaseInfo(sn);
  if (device) await getDeviceToken(device);
}
