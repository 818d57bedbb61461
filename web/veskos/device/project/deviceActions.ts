import { changeInTurn } from '../../api/changes/changeOrTell';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { putNodeGeneral } from '../../api/endpoints/nodeSettings';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { type DeviceReadiness, setDeviceReadiness, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { updateDeviceBaseInfoName } from '../../api/stores/tasks/deviceName';
import { CLICKED_DEVICE_KEY } from '../../foundation/config/pageKeys';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { encodePassword, logIn } from '../core/accessToken';
import { deviceManager } from '../core/DeviceManager';
import { drawAnswered } from '../reports/reportBus';
import { setOccupySnList } from './occupation';
import { tellOccupationRefusal } from './tellOccupationRefusal';

const isReady = (sn: string) => useProjectDeviceStore.getState().readiness[sn]?.stage === 'ready';

/**
 * Whether a device can be occupied. A silent one could only fail at it, and the operator would hear of a change that nobody
 * has made.
 */
const isListening = (readiness: DeviceReadiness | undefined) => readiness?.stage === 'ready' && !readiness.isSilent;

/** Loads a device unless it is ready. Resolves to true when the device's data can be used. */
export const ensureDeviceDataReady = async (sn: string) => isReady(sn) || deviceManager.requestDeviceDataLoad(sn);

/**
 * Puts a device of the project on display at once, in whatever state the device is, and occupies it for this console.
 * The result is the reply with which the device refused to be occupied, if it did. A device that is not ready or does not
 * answer is occupied as soon as it is and does.
 */
export async function enterDevice(sn: string): Promise<Failure | undefined> {
  const device = useDeviceListStore.getState().deviceList.find((listed) => listed.sn === sn);
  if (!device) return failedReply('no such device in the project');
  pageStorage.setItem(CLICKED_DEVICE_KEY, sn);
  useDeviceDataStore.setState({ selectDeviceKey: sn, deviceDataModel: device });
  // A device that has refused is still listed as occupied, and may take the next attempt.
  if (isListening(useProjectDeviceStore.getState().readiness[sn])) return setOccupySnList([sn], true);
  void setOccupySnList([]);
  await ensureDeviceDataReady(sn);
  return undefined;
}

export function leaveDevice(): void {
  pageStorage.removeItem(CLICKED_DEVICE_KEY);
  useDeviceDataStore.setState({ selectDeviceKey: undefined, deviceDataModel: undefined });
  void setOccupySnList([]);
}

/**
 * Keeps the device on display occupied by this console. After a restart, the device or the service no longer knows who
 * occupies the device, so the console occupies it again. A device that leaves the project is released. Returns a
 * function that stops this.
 */
export function keepEnteredDeviceOccupied(): () => void {
  async function occupyAgain(sn: string): Promise<void> {
    const failure = await setOccupySnList([sn], true);
    if (failure) tellOccupationRefusal(sn, failure);
  }

  return stopAll(
    useProjectDeviceStore.subscribe(({ readiness }, before) => {
      const sn = useDeviceDataStore.getState().selectDeviceKey;
      const own = sn ? readiness[sn] : undefined;
      if (sn && isListening(own) && own !== before.readiness[sn]) void occupyAgain(sn);
    }),
    useDeviceDataStore.subscribe(({ selectDeviceKey }, before) => {
      if (before.selectDeviceKey && !selectDeviceKey) void setOccupySnList([]);
    }),
  );
}

export async function renameDevice(sn: string, name: string): Promise<Failure | undefined> {
  const nodeId = readDeviceBaseInfo(sn)?.nodeId;
  let seq = 0;
  const failure = await changeInTurn(sn, () => {
    seq = tagSequence.next();
    return putNodeGeneral({ nodeId, general: { name } }, { sn, seq });
  });
  if (failure) return failure;
  drawAnswered(seq, () => updateDeviceBaseInfoName({ sn, deviceName: name }));
  return undefined;
}

/**
 * Logs in to a device with the account that the operator has typed. The password is never stored, only the token that
 * the device gives for it.
 */
export async function logInToDevice(sn: string, username: string, password: string): Promise<Failure | undefined> {
  const device = readDeviceBaseInfo(sn);
  if (!device) return failedReply('no such device');
  const outcome = await logIn(device, { username, password: encodePassword(password) });
  if (typeof outcome !== 'string') return outcome;
  setDeviceReadiness(sn, undefined);
  void deviceManager.refreshDeviceBusinessData(sn, 'foreground');
  return undefined;
}
